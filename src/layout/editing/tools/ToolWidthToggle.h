#pragma once

#include "layout/editing/tools/LayoutTool.h"

namespace engine {
class UiText;
}

namespace brindlow {

class ToolManager;

// The button of one preset width on the tool panel.
class ToolWidthToggle : public engine::Component {
  RECORD(ToolWidthToggle);

 public:
  void Initialise(engine::Ref<ToolManager> toolManager) { toolManager_ = toolManager; }
  // The label shows the preset in metres times `factor`, followed by the unit.
  void SetLinkedTool(const LayoutTool& tool, int index, float factor, std::string_view unit);
  void SetIsOnState(bool isOn) { toggleOnGraphic_->SetActive(isOn); }
  void OnWidthButtonPressed();

 private:
  engine::Ref<engine::UiText> widthText_;
  engine::Ref<engine::SceneObject> toggleOnGraphic_;
  engine::Ref<ToolManager> toolManager_;
  int widthIndex_ = 0;
};

}  // namespace brindlow
