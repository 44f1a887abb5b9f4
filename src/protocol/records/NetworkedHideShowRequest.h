#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace brindlow {

// To show or hide one part. The texts of the hide/show channel's state join to a list of these:
// "True,Root:Frame|False,Root:Frame:Bolt|".
struct NetworkedHideShowRequest {
  static constexpr char kSeparator = '|';

  bool Show;
  std::string PartName;

  std::string ToString() const { return (Show ? "True," : "False,") + PartName; }
  static std::optional<NetworkedHideShowRequest> GetRequestFromNetworkString(std::string_view text);
};

}  // namespace brindlow
