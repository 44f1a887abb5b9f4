#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace brindlow {

// "24.2.1-beta": year, release, revision, and what follows a hyphen. Fewer than three numbers read as 0.0.0.
struct VersionNumberData {
  enum class DetailLevel { Revision, Release, Year };  // how many parts count

  std::string FullString;
  int Year = 0, Release = 0, Revision = 0;
  std::string ExtraStringData;

  static std::optional<VersionNumberData> Create(std::string_view text);  // none, and logged, when it can't be read
  std::string GetDisplayString(DetailLevel detail) const;
  std::string GetDisplayString() const;
  int Compare(const VersionNumberData& other, DetailLevel detail) const;  // below, at or above 0
};

}  // namespace brindlow
