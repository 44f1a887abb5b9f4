#pragma once

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "input/ControllerInputType.h"
#include "input/controllers/HandVisualsDisplay.h"

namespace brindlow {

class GazeRayHandler;
class GestureManager;
class KelvaneControllerHandler;
class KelvaneXRRayInteractor;
class VQManager;

// The controller in each hand: its pose, what is shown for it, and its haptic pulses.
class KelvaneControllerManager : public engine::Component {
  RECORD(KelvaneControllerManager);

 public:
  static constexpr int kOrder = -490;  // before menus and panels, after the parts that it gives access to
  static inline engine::Ref<KelvaneControllerManager> Instance;

  KelvaneControllerHandler* RightController() const { return rightController_; }
  KelvaneControllerHandler* LeftController() const { return leftController_; }

  // For an unknown hand these give none or false, and do nothing.
  KelvaneControllerHandler* ControllerHandler(ControllerHandedness hand) const;
  bool ControllerTracked(ControllerHandedness hand) const;
  bool ControllerEnabled(ControllerHandedness hand) const;
  engine::SceneObject* ControllerTransform(ControllerHandedness hand) const;
  engine::SceneObject* ControllerTransformHolder(ControllerHandedness hand) const;  // of its model
  void SendHaptics(ControllerHandedness hand, float amplitude, float seconds, float frequency = 0);

  void SetHandState(ControllerHandedness hand, HandVisualsDisplay display);
  void SetBothHandState(HandVisualsDisplay display);
  void SetHandVisibilityState(ControllerHandedness hand, bool isVisible);
  void SetBothHandVisibilityState(bool isVisible);
  // Also updates the controller tooltips.
  void SetControllerVisualDisplayMode(ControllerHandedness hand, HandVisualsDisplay display);

  // No caller yet.
  GazeRayHandler* GetControllerHandlerByInteractor(const KelvaneXRRayInteractor* interactor) const;

 protected:
  void OnWake() override;
  void OnDestroy() override;

 private:
  engine::Ref<KelvaneControllerHandler> rightController_;
  engine::Ref<KelvaneControllerHandler> leftController_;
  engine::Ref<GestureManager> gestureManager_;
  engine::Ref<VQManager> vqManager_;
};

}  // namespace brindlow
