/*
 * Labels the button of one preset width and, when pressed, passes the preset's index to the tool
 * manager, which Initialise must have set.
 */
#include "layout/editing/tools/ToolWidthToggle.h"

#include "engine/data/Fields.h"
#include "engine/data/Text.h"
#include "engine/ui/UiText.h"
#include "layout/editing/tools/ToolManager.h"

namespace brindlow {

COMPONENT(ToolWidthToggle, FIELD(widthText_).Required(), FIELD(toggleOnGraphic_).Required(),
          METHOD(OnWidthButtonPressed))

void ToolWidthToggle::SetLinkedTool(const LayoutTool& tool, int index, float factor, std::string_view unit) {
  widthIndex_ = index;
  // A preset of 0.005 with factor 1000 and unit "mm" reads "5mm".
  widthText_->SetText(engine::PlainNumber(tool.AvailableWidths()[index] * factor, 3).append(unit));
}

void ToolWidthToggle::OnWidthButtonPressed() {
  toolManager_->SetCurrentToolWidth(widthIndex_);
}

}  // namespace brindlow
