/*
 * Parses one hide or show request, splitting at the first comma only, so a part name keeps any
 * later commas.
 */
#include "protocol/records/NetworkedHideShowRequest.h"

#include "engine/data/Text.h"

namespace brindlow {

std::optional<NetworkedHideShowRequest> NetworkedHideShowRequest::GetRequestFromNetworkString(std::string_view text) {
  const size_t comma = text.find(',');
  if (comma == text.npos) return std::nullopt;
  // Only the flag is trimmed and lowercased, so " TRUE" passes; the part name stays exactly as
  // sent.
  const std::string show = engine::ToLower(engine::Trim(text.substr(0, comma)));
  if (show != "true" && show != "false") return std::nullopt;
  return NetworkedHideShowRequest{show == "true", std::string(text.substr(comma + 1))};
}

}  // namespace brindlow
