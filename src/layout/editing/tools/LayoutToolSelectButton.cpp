/*
 * Shows a tool's icon and name on a panel button and passes a press on to the selector, which has
 * to be linked before the button can be pressed.
 */
#include "layout/editing/tools/LayoutToolSelectButton.h"

#include "engine/data/Fields.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "layout/editing/tools/ToolSelector.h"

namespace brindlow {

COMPONENT(LayoutToolSelectButton, FIELD(iconImage_).Required(), FIELD(nameText_).Required(),
          FIELD(selectedIndicator_).Required(), METHOD(OnToolSelectButtonPressed))

void LayoutToolSelectButton::SetLinkedTool(ToolSelector* selector, LayoutTool* tool) {
  toolSelector_ = selector;
  linkedTool_ = tool;
  // Without a tool the icon and the text stay as they are, and a press passes null to the
  // selector.
  if (tool) SetVisualElements(tool->IconSprite(), tool->Name());
}

void LayoutToolSelectButton::SetVisualElements(std::shared_ptr<engine::Sprite> icon, const std::string& name) {
  iconImage_->SetSprite(std::move(icon));
  nameText_->SetText(name);
}

void LayoutToolSelectButton::OnToolSelectButtonPressed() {
  toolSelector_->ToolSelectButtonPressed(linkedTool_);
}

}  // namespace brindlow
