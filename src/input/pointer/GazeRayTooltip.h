#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "input/pointer/TooltipTimer.h"

namespace engine {
class UiText;
}

namespace brindlow {

class GazeRayHandler;

// A text at the end of a pointer ray. It appears after a short delay and disappears by itself.
class GazeRayTooltip : public engine::Component {
  RECORD(GazeRayTooltip);

 public:
  void ShowTooltip(const std::string& tip, bool isFollowingUser);  // facing the user, or flat on what was hit
  void HideTooltip();
  bool WasAskedForInThisFrame() const;
  void SetTooltipBehaviourEnabled(bool isEnabled);
  void SetGazeRayHandler(engine::Ref<GazeRayHandler> ray) { gazeRayHandler_ = ray; }

 protected:
  void OnWake() override;
  void OnUpdate() override;
  void OnLateUpdate() override;

 private:
  void Show();

  // Where the text appears, as a fraction of the ray's length; 0 leaves its position alone.
  float offsetPercent_ = 0;
  float tooltipDelayTime_ = 1;
  float tooltipShowTime_ = 5;
  engine::Ref<engine::SceneObject> toolTipRoot_;
  engine::Ref<engine::Component> lookAtCamera_;
  engine::Ref<engine::UiText> toolTipText_;
  engine::Ref<GazeRayHandler> gazeRayHandler_;
  TooltipTimer timer_;
  uint64_t askedInFrame_ = 0;
  bool tooltipBehaviourEnabled_ = true;
  bool wasAtMouse_ = false;
};

}  // namespace brindlow
