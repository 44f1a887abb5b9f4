/*
 * Drives grabbing for one controller. Hovering supplies a candidate, a button press turns it into
 * a PrimaryGrab (trigger) or SecondaryGrab (grip), and the release of the same button ends it.
 * grab_ holds the running grab and heldBy_ the button that keeps it; they part ways when the menu
 * opens during a trigger grab. hasEvents_ says whether the buttons are listened to, while
 * isActive_ can suspend grabbing without removing the handlers. Undo is switched off during a grab
 * and comes back once no hand holds anything.
 */
#include "layout/editing/grab/GrabBehaviour.h"

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "input/controllers/KelvaneControllerHandler.h"
#include "input/controllers/KelvaneControllerManager.h"
#include "input/gestures/GestureManager.h"
#include "input/hints/ControllerTooltipMessage.h"
#include "input/pointer/GazeRayHandler.h"
#include "layout/editing/grab/GrabManager.h"
#include "layout/editing/grab/PrimaryGrab.h"
#include "layout/editing/grab/SecondaryGrab.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/ComponentPicker.h"
#include "layoutmodel/ILayoutEdits.h"
#include "layoutmodel/LayoutState.h"
#include "layoutmodel/package/LayoutComponent.h"
#include "layoutmodel/undo/UndoManager.h"
#include "shell/ApplicationManager.h"
#include "ui/controllers/ControllerOverlayManager.h"
#include "ui/controllers/ControllerOverlayViewModel.h"
#include "ui/menu/OverlayMenuManager.h"
#include "web/PreferenceManager.h"

namespace brindlow {

using Type = LayoutComponent::ComponentType;

COMPONENT(GrabBehaviour, FIELD(handedness_), FIELD(boxHierarchyMaterial_).Required(),
          FIELD(boxLockedMaterial_).Required(), FIELD(boxMoveMaterial_).Required(), FIELD(layerMask_),
          FIELD(pushSensitivity_), FIELD(grabBehaviourStartsActive_), FIELD(rotatePushPullTooltipMessage_),
          FIELD(sceneryHierarchyTooltipMessage_))

void GrabBehaviour::OnWake() {
  attachedControllerHandler_ = KelvaneControllerManager::Instance->ControllerHandler(handedness_);
  attachedControllerHandler_->SetGrabBehaviour(this);
  trackingPoint_ = Owner().World().Create("GrabTrackingPoint", &Gestures().Owner());
  isActive_ = grabBehaviourStartsActive_;

  UndoManager::Instance().OnCompleteHandlingActions.Add(this, &GrabBehaviour::UndoManagerReset);
  // Locking can change what is under the pointer without the pointer moving, so the hover is
  // worked out again.
  LayoutState::Instance().LockChanged.Add(this, [this](int, bool) { hover_.Refresh(); });
  if (OverlayMenuManager* menu = OverlayMenuManager::Instance)
    menu->OverlayMenuActiveStateChanged.Add(this, &GrabBehaviour::OnOverlayMenuActiveStateChanged);
}

void GrabBehaviour::OnDestroy() {
  DisableGrab();
  hover_.SetMultiSelect(false);
  if (trackingPoint_) Owner().World().Destroy(trackingPoint_);
}

GazeRayHandler* GrabBehaviour::GazeRayHandler() const {
  // Null without a controller, as when the program closes; Gestures() has no such check, so
  // callers must know that the controller exists.
  return Controller() ? Controller()->GazeRayHandler() : nullptr;
}

GestureHandler& GrabBehaviour::Gestures() const {
  return *Controller()->GestureHandler();
}

ControllerOverlayViewModel* GrabBehaviour::OverlayVM() const {
  return handedness_ == ControllerHandedness::Left ? ControllerOverlayManager::OtherController()
                                                   : ControllerOverlayManager::PointerController();
}

void GrabBehaviour::OnUpdate() {
  if (IsGrabbing())
    grab_->Update();
  else if (hasEvents_ && isActive_ && !grab_ && !GestureManager::Instance->OverlayMenuActive())
    hover_.Update();
  roomTransition_.Update();
}

bool GrabBehaviour::UsesThumbstick() const {
  return hover_.UsesThumbstick() || (grab_ && grab_->UsesThumbstick());
}

// Switching -------------------------------------------------------------------------------------------

void GrabBehaviour::EnabledGrab(bool grabOverride) {
  // A second call changes nothing, not even the override.
  if (std::exchange(hasEvents_, true)) return;
  hover_.SetOverride(grabOverride);
  ListenToButtons();
  ApplyFocusSource();
}

void GrabBehaviour::ListenToButtons() {
  GestureHandler& hand = Gestures();
  // The primary controller adds its handlers beside those already there; the other one takes the
  // two presses over, and buttons_ gives them back in DisableGrab.
  if (Controller()->Priority() == ControllerPriority::Primary) {
    hand.TriggerPressed.Add(this, &GrabBehaviour::StartGripping);
    hand.GripPressed.Add(this, &GrabBehaviour::StartGrabbing);
  } else {
    buttons_.TakeOver(hand, &GestureHandler::TriggerPressed, [this] { StartGripping(); });
    buttons_.TakeOver(hand, &GestureHandler::GripPressed, [this] { StartGrabbing(); });
  }
  hand.TriggerReleased.Add(this, &GrabBehaviour::StopGripping);
  hand.GripReleased.Add(this, &GrabBehaviour::StopGrabbing);
}

void GrabBehaviour::DisableGrab() {
  // The flag is cleared first, so that ApplyFocusSource below falls back to the laser.
  if (!std::exchange(hasEvents_, false)) return;
  // Comes before the controller check, so a running grab is finished even while closing.
  ReleaseGrab();
  hover_.Clear();
  buttons_.End();
  if (!Controller()) return;  // the program is closing
  GestureHandler& hand = Gestures();
  hand.TriggerPressed.RemoveAll(this);
  hand.GripPressed.RemoveAll(this);
  hand.TriggerReleased.RemoveAll(this);
  hand.GripReleased.RemoveAll(this);
  ApplyFocusSource();
}

void GrabBehaviour::SetActiveState(bool isActive) {
  isActive_ = isActive;
  // The handlers stay; ActivateGrab ignores presses until the state is active again.
  if (isActive) return;
  ReleaseGrab();
  hover_.Clear();
}

void GrabBehaviour::ChangeFocusSource(FocusSource newFocusSource) {
  // Stored even while disabled, and applied by the next EnabledGrab.
  currentFocusSource_ = newFocusSource;
  if (!hasEvents_) return;
  // Compared before ApplyFocusSource switches the ray handler, or the two would be equal and the
  // grab would go on with a new source.
  if (newFocusSource != GazeRayHandler()->CurrentFocusedSourceType()) ReleaseGrab();
  hover_.Refresh();
  ApplyFocusSource();
}

void GrabBehaviour::ApplyFocusSource() {
  const FocusSource source = hasEvents_ ? currentFocusSource_ : FocusSource::LaserSourced;
  if (GazeRayHandler()) GazeRayHandler()->ChangeGazeFocusSource(source);
  // The hand shows for proximity focus, or for the laser if the user prefers it and grabbing is
  // enabled. When disabled the source is the laser, so the controller shows.
  const bool showsHand =
      source == FocusSource::ProximitySourced || (hasEvents_ && PreferenceManager::Instance().IsLayoutHandEnabled());
  SetControllerVisualState(!showsHand);
}

void GrabBehaviour::SetControllerVisualState(bool showsController) const {
  if (ControllerOverlayViewModel* overlay = OverlayVM()) overlay->SetOverlayVisibilityState(showsController);
  if (KelvaneControllerManager* controllers = KelvaneControllerManager::Instance)
    controllers->SetControllerVisualDisplayMode(
        handedness_, showsController ? HandVisualsDisplay::Controller : HandVisualsDisplay::Hand);
}

// Grabbing --------------------------------------------------------------------------------------------

void GrabBehaviour::StartGripping() {
  // The trigger takes the whole component, while the grip takes the hover's current candidate,
  // which may be a part of it.
  ActivateGrab(hover_.WholeCandidate(), Button::Trigger);
}

void GrabBehaviour::StartGrabbing() {
  ActivateGrab(hover_.Candidate(), Button::Grip);
}

void GrabBehaviour::ActivateGrab(ComponentInstance* candidate, Button button) {
  // One grab at a time: a press of the other button is ignored while grab_ is set.
  if (!isActive_ || grab_ || !candidate) return;
  ComponentInstance* whole = hover_.WholeCandidate();  // its lock applies to its parts
  if (whole && !MayGrab(*whole)) return;

  hover_.HideMarks();
  // Undoing in the middle of a grab would move components that are being carried; ReleaseGrab
  // switches it on again.
  UndoManager::Instance().SetState(false, false);
  grabDistanceFromLaserSource_ = glm::distance(GazeRayHandler()->Position(), GazeRayHandler()->RayOriginPosition());
  if (button == Button::Grip) {
    grab_ = std::make_unique<SecondaryGrab>(*this, *candidate);
    // Keeps the trigger from acting while the grip holds; ReleaseGrab lifts the block for grip
    // grabs.
    Gestures().SetBlockTrigger(true);
  } else {
    grab_ = std::make_unique<PrimaryGrab>(*this, *candidate);
  }
  // Set before Take, so the grab already counts as held when its hooks run.
  heldBy_ = button;
  grab_->Take();
}

// Also offers to unlock a locked component.
bool GrabBehaviour::MayGrab(ComponentInstance& candidate) const {
  bool isMovable = true;
  for (ComponentInstance* member : ComponentPicker::At(&candidate.Owner()).Members()) {
    const LayoutComponent* record = member->Original().LinkedLayoutData();
    // Components without a record are free to move.
    if (!record || record->Type == Type::Movable) continue;
    isMovable = false;
    // Other immovable types also refuse the grab, but the search goes on for a locked member. The
    // first one found ends it, so a group with two locked members prompts once.
    if (record->Type != Type::Locked) continue;
    if (PreferenceManager::Instance().UnlockComponentQuestionPrompt())
      ILayoutEdits::Instance->ShowUnlockPrompt(candidate);
    break;
  }
  return isMovable;
}

void GrabBehaviour::PauseRoomTransition(engine::SceneObject& held) {
  // Called for each component taken, and ended once in ReleaseGrab.
  if (ApplicationManager::Instance().IsTransitionMode()) roomTransition_.Begin(held);
}

// Releasing -------------------------------------------------------------------------------------------

void GrabBehaviour::StopGripping() {
  // Releasing the button that doesn't hold the grab has no effect.
  if (heldBy_ == Button::Trigger) ReleaseGrab();
}

void GrabBehaviour::StopGrabbing() {
  if (heldBy_ == Button::Grip) ReleaseGrab();
}

void GrabBehaviour::ReleaseGrab() {
  if (!grab_) return;
  // Both fields are emptied before Release runs, so a nested call finds no grab and returns.
  const bool wasInHand = std::exchange(heldBy_, Button::None) == Button::Grip;
  std::exchange(grab_, nullptr)->Release();
  roomTransition_.End();
  if (wasInHand && Controller()) Gestures().SetBlockTrigger(false);
  // If the other hand still holds something, undo stays off until that hand lets go.
  if (!GrabManager::Instance || !GrabManager::Instance->IsAnyHandHolding())
    UndoManager::Instance().SetState(true, false);
  if (wasInHand)
    hover_.ShowMarks();  // keeps the selected assembly level
  else
    hover_.Clear();
}

// A component held with the trigger stays in place while the menu is open. When the menu closes it is set down and its
// move is recorded.
void GrabBehaviour::OnOverlayMenuActiveStateChanged(bool isOpen) {
  // With no button recorded, releasing the trigger no longer ends the grab. It waits for the
  // closing event, which takes the other branch. A grip grab is released as soon as the menu
  // opens.
  if (isOpen && heldBy_ == Button::Trigger)
    heldBy_ = Button::None;
  else
    ReleaseGrab();
  hover_.Clear();
}

void GrabBehaviour::ForceTerminateGrabs(bool isLayoutExit) {
  engine::Log::Warning("{} - Grabs Terminate requested", Owner().Name());
  ReleaseGrab();
  hover_.Clear();
  // Without a layout exit the handlers stay, and the next press can grab again.
  if (isLayoutExit) DisableGrab();
}

}  // namespace brindlow
