#pragma once

#include <filesystem>

namespace platform {

// Writes the folder's files into a zip archive. Throws when that fails.
void PackFolder(const std::filesystem::path& folder, const std::filesystem::path& archive);

}  // namespace platform
