#pragma once

#include "layout/editing/tools/LayoutTool.h"

namespace engine {
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

class ToolSelector;

// A button of the tool panel. It selects its tool, or without one puts the current tool away.
class LayoutToolSelectButton : public engine::Component {
  RECORD(LayoutToolSelectButton);

 public:
  LayoutTool* LinkedTool() const { return linkedTool_; }
  void SetLinkedTool(ToolSelector* selector, LayoutTool* tool);
  void SetVisualElements(std::shared_ptr<engine::Sprite> icon, const std::string& name);
  void SetButtonSelectedState(bool isSelected) { selectedIndicator_->SetActive(isSelected); }
  void OnToolSelectButtonPressed();

 private:
  engine::Ref<engine::UiImage> iconImage_;
  engine::Ref<engine::UiText> nameText_;
  engine::Ref<engine::SceneObject> selectedIndicator_;
  engine::Ref<ToolSelector> toolSelector_;
  engine::Ref<LayoutTool> linkedTool_;
};

}  // namespace brindlow
