#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "guides/ui/AnimationCurves.h"

namespace engine {
class CanvasGroup;
}

namespace brindlow {

// A small panel on the left controller. Once it has been opened or closed, holding that controller's grip for a second
// opens it. No control does that first call, and its tool buttons do nothing.
class ToolSelectionPanel : public engine::Component {
  RECORD(ToolSelectionPanel);

 public:
  void SetToolSelectionPanelActiveState(bool active);  // with a fade

 protected:
  void OnStart() override { toolSelectionPanel_->SetActive(false); }
  void OnLateUpdate() override;

 private:
  void OnGripPressed();
  void OnGripReleased() { gripHeld_ = false; }
  engine::Routine Fade(bool isOpening);

  engine::Ref<engine::SceneObject> toolSelectionPanel_;
  engine::Ref<engine::CanvasGroup> canvasGroup_;
  engine::AnimationCurve fadeInCurve_, fadeOutCurve_;
  engine::RoutineHandle fade_;
  bool listensToGrip_ = false;
  bool gripHeld_ = false;
};

}  // namespace brindlow
