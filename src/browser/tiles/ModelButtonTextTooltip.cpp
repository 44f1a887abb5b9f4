/*
 * Writes a capped count in two forms, the bare number for the badge and number plus noun for the
 * expanded text: 1 gives "1 Experience", 120 with a limit of 99 gives "99+ Experiences".
 */
#include "browser/tiles/ModelButtonTextTooltip.h"

#include <fmt/format.h>

#include "engine/data/Fields.h"
#include "engine/ui/UiText.h"

namespace brindlow {

COMPONENT(ModelButtonTextTooltip, BASE(ModelButtonIconTooltip), FIELD(baseText_).Required(),
          FIELD(expandedText_).Required())

void ModelButtonTextTooltip::SetCountText(int count, const std::string& text, int limit) {
  const int shown = std::min(count, limit);
  const std::string number = fmt::format("{}{}", shown, count > limit ? "+" : "");
  baseText_->SetText(number);
  expandedText_->SetText(fmt::format("{} {}{}", number, text, shown == 1 ? "" : "s"));
}

}  // namespace brindlow
