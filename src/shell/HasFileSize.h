#pragma once

#include <cstdint>
#include <filesystem>
#include <utility>

namespace brindlow {

// False also for a file that is missing. Tells a whole download from one that was cut short.
inline bool HasFileSize(const std::filesystem::path& file, int64_t bytes) {
  std::error_code missing;
  return std::cmp_equal(std::filesystem::file_size(file, missing), bytes) && !missing;
}

}  // namespace brindlow
