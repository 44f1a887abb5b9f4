#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "input/IControllerCanvases.h"
#include "ui/controllers/ILayoutGrabMode.h"

namespace brindlow {

class FPSViewModel;
class KelvaneControllerHandler;
class SummonMenuButtonViewModel;

// The small canvases that are attached to the controllers: the toggles that summon the menu, the clock, the frame rate
// and the icon of the running gesture.
class ControllerCanvasManager : public engine::Component, public IControllerCanvases {
  RECORD(ControllerCanvasManager);

 public:
  static constexpr int kOrder = 10;  // after the components on the canvases have woken: a controller may be inactive
  static inline engine::Ref<ControllerCanvasManager> Instance;

  // Once for each layout. The summon toggles show while it is grabbed with both hands.
  void SetLayoutBehaviour(ILayoutGrabMode* layout);
  void SetCanvasesActive(bool isActive);  // off while a panorama is taken
  void SetSummonMenuButtonsVisibility(bool isVisible);
  void SetSummonMenuButtonsToggleState(bool isOn);
  // On the controllers' models, or on the hands while those grab what is within reach.
  void PositionControllerCanvas() override;

  // No caller yet.
  FPSViewModel* DebugPanel() const;

 protected:
  void OnWake() override;

 private:
  bool IsGrabbingComponents() const { return layoutBehaviour_ && layoutBehaviour_->IsInComponentGrabMode(); }
  void Place(engine::SceneObject& canvas, const engine::SceneObject& handAnchor,
             const KelvaneControllerHandler& controller) const;

  engine::Ref<SummonMenuButtonViewModel> primarySummonMenuButton_, secondarySummonMenuButton_;
  engine::Ref<FPSViewModel> debugPanel_;
  engine::Ref<engine::SceneObject> primaryControllerCanvasContainer_, secondaryControllerCanvasContainer_;
  engine::Ref<engine::SceneObject> primaryHandAnchorTransform_, secondaryHandAnchorTransform_;
  engine::Ref<ILayoutGrabMode> layoutBehaviour_;
};

}  // namespace brindlow
