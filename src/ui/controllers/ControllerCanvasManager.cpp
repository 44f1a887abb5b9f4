/*
 * Attaches the two controller canvases to the controllers and switches their summon buttons.
 * OnWake parents the canvases and hand anchors to the controllers and places them once. Later
 * calls to PositionControllerCanvas choose the anchor again from the current grab mode. The layout
 * given to SetLayoutBehaviour supplies that mode, and its event shows or hides the summon buttons.
 */
#include "ui/controllers/ControllerCanvasManager.h"

#include "engine/data/Fields.h"
#include "input/controllers/KelvaneControllerHandler.h"
#include "input/controllers/KelvaneControllerManager.h"
#include "shell/ApplicationManager.h"
#include "ui/controllers/SummonMenuButtonViewModel.h"
#include "ui/widgets/FPSViewModel.h"

using namespace engine;

namespace brindlow {

COMPONENT(ControllerCanvasManager, FIELD(primarySummonMenuButton_).Required(),
          FIELD(secondarySummonMenuButton_).Required(), FIELD(debugPanel_),
          FIELD(primaryControllerCanvasContainer_).Required(), FIELD(secondaryControllerCanvasContainer_).Required(),
          FIELD(primaryHandAnchorTransform_).Required(), FIELD(secondaryHandAnchorTransform_).Required())

void ControllerCanvasManager::OnWake() {
  Instance = this;
  IControllerCanvases::Instance = this;
  const KelvaneControllerManager* controllers = KelvaneControllerManager::Instance;
  if (!controllers) return;
  // Primary is the right hand, secondary the left. The hand anchors ride along too, so they can
  // serve as targets in Place.
  for (SceneObject* rider : {primaryControllerCanvasContainer_, primaryHandAnchorTransform_})
    rider->SetParent(controllers->ControllerTransform(ControllerHandedness::Right), KeepPose::Local);
  for (SceneObject* rider : {secondaryControllerCanvasContainer_, secondaryHandAnchorTransform_})
    rider->SetParent(controllers->ControllerTransform(ControllerHandedness::Left), KeepPose::Local);
  PositionControllerCanvas();
}

FPSViewModel* ControllerCanvasManager::DebugPanel() const {
  // Can be null, as the field is not marked as required.
  return debugPanel_;
}

void ControllerCanvasManager::SetLayoutBehaviour(ILayoutGrabMode* layout) {
  // While a layout is held, any further one is ignored, so the event is not subscribed to twice.
  if (layoutBehaviour_ || !layout) return;
  layoutBehaviour_ = layout;
  layout->OnGrabModeTwoHandedTogglePressed.Add(this, &ControllerCanvasManager::SetSummonMenuButtonsVisibility);
  // The event reports only later toggles, so a two-handed grab that is already on is caught up
  // with here.
  if (ApplicationManager::Instance().CurrentlyInTwoHandedGrabMode() && IsGrabbingComponents())
    SetSummonMenuButtonsVisibility(true);
}

void ControllerCanvasManager::SetCanvasesActive(bool isActive) {
  for (SceneObject* canvas : {primaryControllerCanvasContainer_.Get(), secondaryControllerCanvasContainer_.Get()})
    if (canvas) canvas->SetActive(isActive);
}

void ControllerCanvasManager::SetSummonMenuButtonsVisibility(bool isVisible) {
  primarySummonMenuButton_->SetButtonVisibility(isVisible);
  secondarySummonMenuButton_->SetButtonVisibility(isVisible);
}

void ControllerCanvasManager::SetSummonMenuButtonsToggleState(bool isOn) {
  primarySummonMenuButton_->SetToggleState(isOn);
  secondarySummonMenuButton_->SetToggleState(isOn);
}

// Reads the grab mode at the time of the call, so it has to be called again after the mode
// changes.
void ControllerCanvasManager::PositionControllerCanvas() {
  const KelvaneControllerManager* controllers = KelvaneControllerManager::Instance;
  if (!controllers) return;
  Place(*primaryControllerCanvasContainer_, *primaryHandAnchorTransform_, *controllers->RightController());
  Place(*secondaryControllerCanvasContainer_, *secondaryHandAnchorTransform_, *controllers->LeftController());
}

void ControllerCanvasManager::Place(SceneObject& canvas, const SceneObject& handAnchor,
                                    const KelvaneControllerHandler& controller) const {
  // The hand anchor is used only if components are being grabbed and proximity mode is on. Without
  // a layout the first test fails, and the controller's own anchor is used.
  const bool showsHands = IsGrabbingComponents() && ApplicationManager::Instance().CurrentlyInProximityGrabMode();
  const SceneObject& anchor = showsHands ? handAnchor : *controller.ControllerCanvasAnchorTransform();
  // The pose is copied once; after that the canvas moves with the controller as its child.
  canvas.SetPose(anchor.Position(), anchor.Rotation());
}

}  // namespace brindlow
