/*
 * Shows a property as one text, such as "Type : Value", and lets that text scroll from the moment
 * a pointer enters the row until it leaves.
 */
#include "scenes/scanservice/CintooTagPropertyRow.h"

#include "engine/data/Fields.h"
#include "engine/ui/UiText.h"
#include "ui/widgets/HorizontalTextScroller.h"

namespace brindlow {

COMPONENT(CintooTagPropertyRow, FIELD(text_).Required(), FIELD(textScroller_).Required(), METHOD(OnHoverStateChanged))

void CintooTagPropertyRow::SetTagDetails(const std::string& type, const std::string& value) {
  text_->SetText(type + " : " + value);
}

void CintooTagPropertyRow::OnHoverStateChanged(bool isHovering) {
  textScroller_->SetTextScrollingActive(isHovering);
}

}  // namespace brindlow
