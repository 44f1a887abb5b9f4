#pragma once

#include <string>
#include <string_view>

#include "engine/data/Text.h"
#include "web/records/PlatformRecords.h"

namespace brindlow {

// Decodes a name from the platform, which sends "Nuts &amp; bolts".
inline std::string DisplayName(std::string_view name) {
  return DecodedHtml(name);
}

// "1 Item", "3 Items".
inline std::string CountText(int count, std::string_view noun) {
  return engine::NumberText(count) + " " + std::string(noun) + (count == 1 ? "" : "s");
}

}  // namespace brindlow
