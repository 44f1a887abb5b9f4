#pragma once

#include <filesystem>
#include <string>

#include "engine/core/Log.h"

namespace brindlow {

// The first step in reading an experience's package. When the file is missing, logs it and sets `error` for the user.
inline bool CheckPackageExists(const std::filesystem::path& zipFile, std::string& error) {
  if (std::error_code ignored; std::filesystem::is_regular_file(zipFile, ignored)) return true;
  error = "The experience package file could not be found!";
  engine::Log::Warning("Failed to find package file {}", zipFile.string());
  return false;
}

}  // namespace brindlow
