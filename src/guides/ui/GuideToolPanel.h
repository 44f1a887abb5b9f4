#pragma once

#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "guides/model/IStepMonitor.h"
#include "guides/objects/ActivatorType.h"

namespace engine {
class Button;
}

namespace brindlow {

struct ToolButton {
  RECORD(ToolButton);
  GuidesTool Tool{};
  engine::Ref<engine::Button> Button;
};

// Offers the operator each hand tool but the one in the hand.
class GuideToolPanel : public engine::Component, public IStepMonitor {
  RECORD(GuideToolPanel);

 public:
  static inline engine::Ref<GuideToolPanel> Instance;

  void SetToolPanelActive(bool active);
  void ToolButtonPressed(GuidesTool tool);
  void UnequipButtonPressed();

  void LoadAStep(engine::Guid stepId) override;  // an author holds no tool
  void UnloadAStep(engine::Guid) override {}

 protected:
  void OnWake() override;
  void OnStart() override;

 private:
  void OnEquipStateChanged();

  engine::Ref<engine::SceneObject> toolPanelObj_, unequipButton_;
  std::vector<ToolButton> toolButtons_;
};

}  // namespace brindlow
