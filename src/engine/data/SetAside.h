#pragma once

#include <filesystem>

namespace engine {

// Renames a damaged file to NAME.damaged, or NAME.damaged2 and so on, so that no later save replaces what may still be
// rescued. Logs the outcome; false when it can't be renamed.
bool SetAside(const std::filesystem::path& file);

}  // namespace engine
