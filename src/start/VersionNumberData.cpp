/*
 * Reads dotted version text into numbers, writes them out again and orders two versions. Create
 * logs a failure and returns nothing for empty text or for a third part with neither a number nor
 * a hyphen. Compare looks at the numbers alone, so "24.2.1-beta" and "24.2.1" come out equal.
 */
#include "start/VersionNumberData.h"

#include <fmt/format.h>

#include "engine/core/Log.h"
#include "engine/data/Text.h"

namespace brindlow {

std::optional<VersionNumberData> VersionNumberData::Create(std::string_view text) {
  const auto fail = [&](std::string_view reason) {
    engine::Log::Error("Failed to create VersionNumberData, exception = {}", reason);
    return std::nullopt;
  };
  if (text.empty()) return fail("Null or empty version number string");
  VersionNumberData version{.FullString = std::string(text)};
  const std::vector<std::string_view> parts = engine::Split(text, '.');
  // Too few parts is no failure: "24.2" keeps its FullString, while the three numbers stay 0.
  if (parts.size() < 3) return version;
  version.Year = engine::ParseInt(parts[0]).value_or(0);
  version.Release = engine::ParseInt(parts[1]).value_or(0);
  if (const std::optional<int> revision = engine::ParseInt(parts[2])) {
    version.Revision = *revision;
    return version;
  }
  // For "24.2.1-beta" the third part is "1-beta", with the hyphen at 1: Revision becomes 1 and
  // ExtraStringData "beta". Text after a further dot is in a later part and isn't read.
  const size_t hyphen = parts[2].find('-');
  if (hyphen == std::string_view::npos) return fail(fmt::format("\"{}\" has no revision", text));
  version.Revision = engine::ParseInt(parts[2].substr(0, hyphen)).value_or(0);
  version.ExtraStringData = parts[2].substr(hyphen + 1);
  return version;
}

std::string VersionNumberData::GetDisplayString(DetailLevel detail) const {
  std::string text = std::to_string(Year);
  if (detail != DetailLevel::Year) text += fmt::format(".{}", Release);
  if (detail == DetailLevel::Revision) text += fmt::format(".{}", Revision);
  return text;
}

std::string VersionNumberData::GetDisplayString() const {
  return GetDisplayString(DetailLevel::Revision) + (ExtraStringData.empty() ? "" : "-" + ExtraStringData);
}

int VersionNumberData::Compare(const VersionNumberData& other, DetailLevel detail) const {
  const auto order = [](int a, int b) { return a < b ? -1 : a > b ? 1 : 0; };
  // A part decides when it differs or is the last one asked for. 24.2.1 against 24.3.0 gives 0 by
  // Year, but -1 by Release or Revision.
  if (Year != other.Year || detail == DetailLevel::Year) return order(Year, other.Year);
  if (Release != other.Release || detail == DetailLevel::Release) return order(Release, other.Release);
  return order(Revision, other.Revision);
}

}  // namespace brindlow
