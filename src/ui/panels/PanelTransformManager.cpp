/*
 * Lets each hand carry panels by their title bars and keeps locked panels with the menu. Trigger
 * events lead to GrabPanel, which hangs the panel on a temporary holder object; Carry then moves
 * that holder along the ray in each frame, and ReleasePanel gives the panel back to its former
 * parent. The list of grabbed panels and the holding flag of each hand must change together,
 * because the flag decides whether the next trigger event takes a panel or puts one down.
 */
#include "ui/panels/PanelTransformManager.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/physics/Collider.h"
#include "input/controllers/KelvaneControllerHandler.h"
#include "input/controllers/KelvaneControllerManager.h"
#include "input/gestures/GestureHandler.h"
#include "input/gestures/GestureManager.h"
#include "input/IGrabber.h"
#include "input/pointer/GazeRayHandler.h"
#include "shell/ExperienceState.h"
#include "ui/panels/PanelHeader.h"
#include "ui/panels/PanelPlacement.h"
#include "ui/panels/PanelTitleBar.h"

using namespace engine;

namespace brindlow {

COMPONENT(PanelTransformManager, FIELD(speedOfPanelMovement_), FIELD(interactionMenuCanvasTransform_),
          FIELD(panels_).Required())

namespace {

// Whatever isn't Primary gets the left controller.
KelvaneControllerHandler* ControllerOf(ControllerPriority priority) {
  const KelvaneControllerManager* controllers = KelvaneControllerManager::Instance;
  if (!controllers) return nullptr;
  return priority == ControllerPriority::Primary ? controllers->RightController() : controllers->LeftController();
}

// Whether the hand is grabbing parts of a layout or guide.
bool IsHandTaken(const KelvaneControllerHandler& controller) {
  if (!ExperienceState::Instance().IsLayoutOpen()) return false;
  // While there is a guide grabber, it alone decides, for both hands.
  if (IGrabber::OfGuide) return IGrabber::OfGuide->IsGrabbing();
  return controller.GrabBehaviour() && controller.GrabBehaviour()->IsGrabbing();
}

// None when `grip` is not a handle of a panel.
SceneObject* PanelCarriedBy(const SceneObject& grip) {
  if (grip.Tag() != GazeRayHandler::kTitleBarTag) return nullptr;
  if (const auto* bar = grip.Get<PanelTitleBar>()) return bar->PanelRoot();
  const auto* header = grip.Get<PanelHeader>();
  return header ? header->PanelRoot() : nullptr;
}

}  // namespace

void PanelTransformManager::OnWake() {
  Instance = this;
}

void PanelTransformManager::OnStart() {
  gestureManager_ = GestureManager::Instance;
  if (gestureManager_)
    gestureManager_->PointerTriggerStateChanged.Add(this, &PanelTransformManager::OnPointerTriggerStateChanged);
}

// Returns a reference so that callers can set the flag too. Unknown would land on the secondary
// hand's flag, which is why OnPointerTriggerStateChanged drops it.
bool& PanelTransformManager::IsHolding(ControllerPriority priority) {
  return priority == ControllerPriority::Primary ? primaryTriggerIsHolding_ : secondaryTriggerIsHolding_;
}

void PanelTransformManager::OnPointerTriggerStateChanged(bool state, ControllerPriority controllerPriority) {
  if (controllerPriority != ControllerPriority::Unknown) TriggerStateChanged(state, controllerPriority);
}

void PanelTransformManager::TriggerStateChanged(bool state, ControllerPriority priority) {
  // While a panel is held, any event ends that, whether `state` is true or false. So if a release
  // is missed, the next press still puts the panel down.
  if (IsHolding(priority))
    EndHolding(priority);
  else if (state)
    OnTriggerPressed(priority);
}

void PanelTransformManager::EndHolding(ControllerPriority priority) {
  // The flag is cleared before the release runs, and a second call finds it false and does
  // nothing.
  if (std::exchange(IsHolding(priority), false)) OnTriggerReleased(priority);
}

void PanelTransformManager::OnTriggerPressed(ControllerPriority controllerPriority) {
  KelvaneControllerHandler* controller = ControllerOf(controllerPriority);
  if (!controller || !controller->GazeRayHandler()->IsHit()) return;
  if (PanelCarriedBy(*controller->GazeRayHandler()->Hit().object) && !IsHandTaken(*controller)) GrabPanel(controller);
}

// The ray must be hitting a handle of a panel, as OnTriggerPressed makes sure; the panel found
// here is used without a check.
void PanelTransformManager::GrabPanel(KelvaneControllerHandler* controller) {
  GazeRayHandler* ray = controller->GazeRayHandler();
  const ControllerPriority priority = controller->Priority();
  IsHolding(priority) = true;
  if (priority == ControllerPriority::Primary) gestureManager_->SetNavigationEnabled(false);

  SceneObject* panel = PanelCarriedBy(*ray->Hit().object);
  const auto held = std::ranges::find(currentlyGrabbedPanels_, panel,
                                      [](const GrabbedPanelData& grabbed) { return grabbed.HitPanel.Get(); });
  // The other hand must let go before the new entry is made. Otherwise OriginalParent below would
  // be the old holder, which is about to be destroyed. Clearing that hand's flag also makes its
  // later trigger release harmless.
  if (held != currentlyGrabbedPanels_.end()) {  // from the other hand
    if (held->GrabbingControllerPriority == priority) return;
    IsHolding(held->GrabbingControllerPriority) = false;
    if (held->GrabbingControllerPriority == ControllerPriority::Primary) gestureManager_->SetNavigationEnabled(true);
    ReleasePanel(*held);
    currentlyGrabbedPanels_.erase(held);
  }

  GrabbedPanelData grabbed;
  grabbed.GrabbingRayHandler = ray;
  grabbed.GrabbingControllerPriority = priority;
  grabbed.RayForward = ray->RayOriginForward();
  grabbed.RayOrigin = ray->RayOriginPosition();
  grabbed.HitInfo = ray->Hit();
  grabbed.HitPanel = panel;
  grabbed.OriginalParent = panel->Parent();
  grabbed.HolderObject = Owner().World().Create("Carried panel");
  // The holder has to stand at the point that was hit before the panel is hung on it, since from
  // now on only the holder is moved.
  grabbed.HolderObject->SetPosition(grabbed.HitInfo.point);
  panel->SetParent(grabbed.HolderObject);
  grabbed.PanelDistance = glm::distance(grabbed.HitInfo.point, ray->Origin());
  currentlyGrabbedPanels_.push_back(grabbed);
}

void PanelTransformManager::FollowMenu() {
  if (const SceneObject* menu = interactionMenuCanvasTransform_; menu && menu->IsActiveInHierarchy())
    Owner().SetPose(menu->Position() + menu->Forward() * StepBehindBrowser(Owner()), menu->Rotation());
}

void PanelTransformManager::OnUpdate() {
  FollowMenu();
  for (GrabbedPanelData& grabbed : currentlyGrabbedPanels_) Carry(grabbed);
}

void PanelTransformManager::Carry(GrabbedPanelData& grabbed) {
  const GazeRayHandler* ray = grabbed.GrabbingRayHandler;
  if (!ray || !grabbed.HolderObject) return;
  grabbed.IsHit = ray->IsHit();
  grabbed.RayForward = ray->RayOriginForward();
  grabbed.RayOrigin = ray->RayOriginPosition();
  grabbed.HitInfo = ray->Hit();
  grabbed.HolderObject->SetPosition(grabbed.RayOrigin + grabbed.RayForward * grabbed.PanelDistance);
  const GestureHandler* hand =
      gestureManager_->GetGestureHandlerByControllerPriority(grabbed.GrabbingControllerPriority);
  if (!hand) return;
  // Half a push at the default speed gives 0.5 / 50 = 0.01 metres per frame. The holder has been
  // placed already, so this shows in the next frame. The limit of 0 keeps it from passing behind
  // the ray's origin.
  const float push = hand->TouchPadValue().y / static_cast<float>(speedOfPanelMovement_);
  grabbed.PanelDistance = std::max(0.0f, grabbed.PanelDistance + push);
}

void PanelTransformManager::OnTriggerReleased(ControllerPriority controllerPriority) {
  const KelvaneControllerHandler* controller = ControllerOf(controllerPriority);
  if (!controller) return;
  const auto isHeld = [&](const GrabbedPanelData& grabbed) {
    return grabbed.GrabbingRayHandler == controller->GazeRayHandler();
  };
  // A hand that carries nothing must not switch navigation back on.
  if (std::ranges::none_of(currentlyGrabbedPanels_, isHeld)) return;
  for (const GrabbedPanelData& grabbed : currentlyGrabbedPanels_)
    if (isHeld(grabbed)) ReleasePanel(grabbed);
  std::erase_if(currentlyGrabbedPanels_, isHeld);
  // If the right hand lets go while the left still carries another panel, navigation returns only
  // when that is put down as well.
  if (currentlyGrabbedPanels_.empty()) gestureManager_->SetNavigationEnabled(true);
}

// Its panel may have been destroyed meanwhile, or locked to the menu or freed from it.
void PanelTransformManager::ReleasePanel(const GrabbedPanelData& grabbed) {
  // Only a panel that still hangs on the holder goes back. Locking gives it a new parent while it
  // is carried, and restoring the old one would undo that.
  if (grabbed.HitPanel && grabbed.HitPanel->Parent() == grabbed.HolderObject)
    grabbed.HitPanel->SetParent(grabbed.OriginalParent);
  Owner().World().Destroy(grabbed.HolderObject);
}

}  // namespace brindlow
