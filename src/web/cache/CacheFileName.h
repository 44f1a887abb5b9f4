// How the files in a server's cache folder are named.
#pragma once

#include <string>

#include "web/records/ModelAdditionalFile.h"

namespace brindlow {

inline constexpr const char* kPackageEnding = ".exp";

// Names come from outside: a "/" leads nowhere. One that is too long for a file is cut between two characters, and a
// package keeps its ending.
inline std::string CacheFileName(const std::string& name) {
  constexpr size_t kMostBytes = 255, kBytesOnceCut = 240;  // with room for what WriteFile appends for a while
  std::string plain;
  for (const char character : name) plain += character == '/' ? "%2F" : std::string(1, character);
  if (plain.size() <= kMostBytes) return plain;
  const std::string ending = plain.ends_with(kPackageEnding) ? kPackageEnding : "";
  size_t length = kBytesOnceCut - ending.size();
  while (length > 0 && (plain[length] & 0xC0) == 0x80) --length;
  return plain.substr(0, length) + ending;
}

// The package's own name. A record that was made without one, as a guide's layout, has its listed name.
inline std::string PackageName(const ModelAdditionalFile& file) {
  const auto* experience = dynamic_cast<const Experience*>(&file);
  if (experience && !experience->File.empty()) return experience->File;
  return file.Name.ends_with(kPackageEnding) ? file.Name : file.Name + kPackageEnding;
}

}  // namespace brindlow
