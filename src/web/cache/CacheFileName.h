// How the files in a server's cache folder are named.
#pragma once

#include <string>

#include "web/records/ModelAdditionalFile.h"

namespace brindlow {

inline constexpr const char* kPackageEnding = ".exp";

// Names come from outside: a "/" leads nowhere.
inline std::string CacheFileName(const std::string& name) {
  std::string plain;
  for (const char character : name) plain += character == '/' ? "%2F" : std::string(1, character);
  return plain;
}

// The package's own name. A record that was made without one, as a guide's layout, has its listed name.
inline std::string PackageName(const ModelAdditionalFile& file) {
  const auto* experience = dynamic_cast<const Experience*>(&file);
  if (experience && !experience->File.empty()) return experience->File;
  return file.Name.ends_with(kPackageEnding) ? file.Name : file.Name + kPackageEnding;
}

}  // namespace brindlow
