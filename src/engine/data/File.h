#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace engine {

// Whole files, any content. Throw DataError with the file's name and the system's reason.
std::string ReadFile(const std::filesystem::path& file);
// Written under a temporary name and renamed: the file is replaced whole or not at all.
void WriteFile(const std::filesystem::path& file, std::string_view content);

}  // namespace engine
