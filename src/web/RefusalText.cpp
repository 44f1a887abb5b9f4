#include "web/RefusalText.h"

#include <fmt/format.h>

#include "engine/data/Text.h"

namespace brindlow {

std::string RefusalText(const HttpReply& reply, std::string_view unauthorized) {
  constexpr size_t kLongest = 500;
  const std::string_view text = engine::Trim(reply.Body);
  if (!text.empty() && text.size() <= kLongest && text.front() != '<' && text.front() != '{') return std::string(text);
  if (reply.Status == 401) return std::string(unauthorized);
  return fmt::format("The web service answered \"{}\".", reply.Reason.empty() ? reply.StatusName() : reply.Reason);
}

}  // namespace brindlow
