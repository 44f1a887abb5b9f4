#pragma once

#include "web/cache/CachedFile.h"

namespace brindlow {

// Whether the entry was made for the file as it now is. Another program may have fetched it anew.
inline bool IsUpToDate(const CachedFile& entry) {
  std::error_code missing;
  const std::filesystem::file_time_type written = std::filesystem::last_write_time(entry.FilePath, missing);
  return !missing && std::abs(engine::DateTime::FromFile(written) - entry.DateCreated) < 1;
}

}  // namespace brindlow
