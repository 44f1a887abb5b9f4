/*
 * Turns the pointer hand's buttons into grabbing, selecting, deleting, grouping and highlighting
 * in a guide. While the hand is free, each frame updates the hover, and a button press acts on the
 * hover's target. A grab is one object in grab_, with heldBy_ naming the button that keeps it.
 * Every way of letting go, be it a released button, a menu, a deletion or leaving the guide, ends
 * in DropGrabbedObject. Grab mode and select mode exclude each other by swapping their trigger
 * handlers.
 */
#include "guides/hands/GuidesGrabBehaviour.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "engine/ui/Toggle.h"
#include "guides/author/commands/AssemblyMethods.h"
#include "guides/author/groups/GroupMultiSelectHandler.h"
#include "guides/author/media/MediaPanel.h"
#include "guides/hands/GuideGripGrab.h"
#include "guides/hands/GuidesManipulationHandler.h"
#include "guides/hands/GuideTriggerGrab.h"
#include "guides/model/GuidesManager.h"
#include "guides/model/StepTracker.h"
#include "guides/objects/AssemblyNodeGroup.h"
#include "guides/objects/GuideAssembly.h"
#include "guides/objects/GuideAssemblyNode.h"
#include "guides/objects/GuideObjectEvents.h"
#include "guides/objects/GuidesGhost.h"
#include "guides/objects/HighlightedObjectOutlineEffectManager.h"
#include "guides/objects/LabelManager.h"
#include "guides/ui/GuidesUI.h"
#include "guides/ui/StepPanel.h"
#include "input/hints/ControllerTooltipMessage.h"
#include "input/pointer/GazeRayTooltip.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/undo/UndoManager.h"
#include "manipulation/Pointer.h"
#include "model/tree/MeshNodeViewModel.h"
#include "shell/ApplicationManager.h"
#include "ui/feedback/AudioFeedbackManager.h"
#include "ui/menu/OverlayMenuManager.h"

namespace brindlow {

COMPONENT(GuidesGrabBehaviour, FIELD(boxLockedMaterial_).Required(), FIELD(boxMoveMaterial_).Required(),
          FIELD(boxRigidMaterial_).Required(), FIELD(pointerMat_).Required(), FIELD(selectModePointerMat_).Required(),
          FIELD(floorIndicator_).Required(), FIELD(layerMask_), FIELD(pushSensitivity_),
          FIELD(grabTriggerTooltipMessage_), FIELD(grabGripTooltipMessage_), FIELD(grabRotatePushPullTooltipMessage_),
          FIELD(selectModeTriggerTooltipMessage_))

namespace {

// Shortest time between two highlights by the trigger.
constexpr float kHighlightPause = 0.5f;  // seconds

bool IsAuthor() {
  return GuidesManager::Instance->IsAuthorMode();
}

void PlayVerdict(bool isRight) {
  if (AudioFeedbackManager* sounds = AudioFeedbackManager::Instance()) isRight ? sounds->Tap() : sounds->Fail();
}

// An operator moves only what has to go to a ghost by hand; an author moves nodes and groups with the box only.
bool IsGrabbable(GuidesObject& object) {
  if (IsAuthor())
    return object.IsComponent() || object.IsGhost() || object.IsShape() || object.IsToolActivator() ||
           object.IsAnimatedModel();
  // A part without a target ghost, or with one of another type than Normal, stays where it is.
  const GuidesGhost* ghost = object.IsGhostParent() ? object.AsGhostParent()->TargetGhost() : nullptr;
  return ghost && ghost->GhostType() == GhostType::Normal;
}

// Pictures and videos are panels, on which nothing is hovered.
void HighlightMediaItem(const engine::SceneObject* focused) {
  GuidesObject* object = focused ? focused->GetInParents<GuidesObject>() : nullptr;
  if (object && object->IsMedia() && object->HasRecord()) GuideObjectEvents::InfoRequested(*object);
}

// Expects what SelectObject has checked: a ghost parent, or no object but an instance. A group, or
// a part without an instance, is labelled by its own node, any other target by the instance's
// node.
MeshNodeViewModel* LabelledNode(const GuideTarget& target) {
  GuidesObject* object = target.Object;
  if (object && object->IsComponent()) return object->Owner().GetBelow<MeshNodeViewModel>();
  if (object && (object->IsGroup() || !target.Instance)) return object->AsGhostParent()->MeshNode();
  return target.Instance->MeshNodeVM();
}

}  // namespace

void GuidesGrabBehaviour::OnWake() {
  Instance = this;
  IGrabber::OfGuide = this;
}

// Registers with the StepTracker before the guide objects, to drop what is held before they save or load their poses.
void GuidesGrabBehaviour::OnStart() {
  // As a child of the hand it moves along without further work; the grabs only shift it relative
  // to the hand.
  trackingPoint_ = Owner().World().Create("GrabTrackingPoint", &Pointer::Hand()->Owner());
  floorIndicator_->SetActive(false);
  if (OverlayMenuManager* menu = OverlayMenuManager::Instance)
    menu->OverlayMenuActiveStateChanged.Add(this, &GuidesGrabBehaviour::OnOverlayMenuActiveStateChanged);
  StepTracker::Instance->StartMonitoring(this);
  GuidesManager::Instance->OnExiting.Add(this, &GuidesGrabBehaviour::LetGoOfEverything);
  GuidesManager::Instance->OnReturnToTitle.Add(this, &GuidesGrabBehaviour::LetGoOfEverything);
  // Whoever deletes or detaches an object may do so while it is held or hovered, so both are given
  // up first.
  GuideObjectEvents::Deleting.Add(this, &GuidesGrabBehaviour::LetGoOf);
  GuideObjectEvents::Reattaching.Add(this, [this](GuideAssemblyNode& node) { LetGoOf(node); });
  GuideObjectEvents::GhostHidden.Add(this, [this](GuidesGhost&) { hover_.Refresh(); });  // its part has arrived
  UndoManager::Instance().OnCompleteHandlingActions.Add(this, [] { GuidesManipulationHandler::ResumeManipulation(); });
  SetGrabModeActive(true);
}

void GuidesGrabBehaviour::OnDestroy() {
  // Dropped before the tracking point is destroyed, since a grab works with that point until its
  // release.
  DropGrabbedObject();
  hover_.Clear();
  grabHints_.End();
  selectHints_.End();
  if (selectModeEnabled_) ShowSelectPointer(false);
  if (trackingPoint_) Owner().World().Destroy(trackingPoint_);
}

void GuidesGrabBehaviour::OnUpdate() {
  // The held object can be destroyed from elsewhere. Dropping then still restores the undo state,
  // the tool scope and the thumbstick.
  if (grab_ && !grab_->Held()) DropGrabbedObject();
  // There is a third state, a grab that is kept but no longer held. Then neither the grab nor the
  // hover is updated, which is what freezes the object while the menu is open.
  if (IsGrabbing())
    grab_->Update();
  else if (!grab_ && (grabModeEnabled_ || selectModeEnabled_ || groupNodeSelectionModeEnabled_))
    hover_.Update();
  // Comes after the grab, so that it sees the pose of this frame.
  roomTransition_.Update();
}

// Modes -----------------------------------------------------------------------------------------------

void GuidesGrabBehaviour::SetGrabModeActive(bool active) {
  GestureHandler* hand = Pointer::Hand();
  // The mode changes only if hand and tracking point exist, so a call before OnStart has no
  // effect. Asking for the current mode returns early, or the handlers would be added twice.
  if (!hand || !trackingPoint_ || std::exchange(grabModeEnabled_, active) == active) return;
  if (active) {
    hand->TriggerPressed.Add(this, &GuidesGrabBehaviour::OnTriggerPressed);
    hand->TriggerReleased.Add(this, &GuidesGrabBehaviour::StopPrimaryGrab);
    hand->GripPressed.Add(this, &GuidesGrabBehaviour::StartSecondaryGrab);
    hand->GripReleased.Add(this, &GuidesGrabBehaviour::StopSecondaryGrab);
    grabHints_.ShowHint(ControllerHandedness::Right, ControllerTooltipType::Trigger, grabTriggerTooltipMessage_);
    grabHints_.ShowHint(ControllerHandedness::Right, ControllerTooltipType::Grip, grabGripTooltipMessage_);
    return;
  }
  // Let go while the mode is being left: once the release handlers are removed, no button would
  // end the grab.
  DropGrabbedObject();
  hover_.Clear();
  hand->TriggerPressed.Remove(this, &GuidesGrabBehaviour::OnTriggerPressed);
  hand->TriggerReleased.Remove(this, &GuidesGrabBehaviour::StopPrimaryGrab);
  hand->GripPressed.Remove(this, &GuidesGrabBehaviour::StartSecondaryGrab);
  hand->GripReleased.Remove(this, &GuidesGrabBehaviour::StopSecondaryGrab);
  grabHints_.End();
}

void GuidesGrabBehaviour::SetSelectModeActive(bool active) {
  GestureHandler* hand = Pointer::Hand();
  // As in grab mode, a repeated call must not add the handlers again.
  if (!hand || std::exchange(selectModeEnabled_, active) == active) return;
  // The same part can mean another target in select mode, so the hover has to look again even if
  // the pointer rests. Turning grab mode off clears the hover but leaves this request standing.
  hover_.Refresh();
  ShowSelectPointer(active);
  if (active) {
    // Takes the grab handlers off the trigger before the select handlers go on, or one press would
    // do both.
    SetGrabModeActive(false);
    hand->TriggerPressed.Add(this, &GuidesGrabBehaviour::SelectObject);
    hand->TriggerReleased.Add(this, &GuidesGrabBehaviour::EndSelectObject);
    selectHints_.ShowHint(ControllerHandedness::Right, ControllerTooltipType::Trigger,
                          selectModeTriggerTooltipMessage_);
    return;
  }
  hand->TriggerPressed.Remove(this, &GuidesGrabBehaviour::SelectObject);
  hand->TriggerReleased.Remove(this, &GuidesGrabBehaviour::EndSelectObject);
  selectHints_.End();
  // Grab mode comes back on whether or not it was on before selecting.
  SetGrabModeActive(true);
}

// The tooltip with a part's name would give the answer away.
void GuidesGrabBehaviour::ShowSelectPointer(bool isSelecting) const {
  if (GazeRayHandler* ray = Pointer::Ray()) ray->SetPointerMat(isSelecting ? selectModePointerMat_ : pointerMat_);
  if (GazeRayTooltipHandler* tooltips = Pointer::TooltipsOf(Pointer::Ray()); tooltips && tooltips->CloseTooltip())
    tooltips->CloseTooltip()->SetTooltipBehaviourEnabled(!isSelecting);
}

void GuidesGrabBehaviour::SetGroupNodeSelectionModeActive(bool active, GroupMultiSelectHandler* handler) {
  // Adds no handlers of its own. The trigger reaches AddNodeToGroup by way of StartPrimaryGrab, so
  // grab mode has to be on as well.
  groupNodeSelectionModeEnabled_ = active;
  groupHandler_ = handler;
}

bool GuidesGrabBehaviour::DeleteModeOn() const {
  // Without a media panel there is no delete mode.
  return MediaPanel::Instance && MediaPanel::Instance->DeleteModeToggle()->IsOn();
}

// Grabbing --------------------------------------------------------------------------------------------

void GuidesGrabBehaviour::OnTriggerPressed() {
  StartPrimaryGrab();
  // Runs whether or not the press began a grab, and reads the same target, because beginning a
  // grab leaves the target in place.
  TryHighlightingObject();
}

void GuidesGrabBehaviour::StartPrimaryGrab() {
  const GuideTarget& target = hover_.Target();
  // Select mode has its own handler for the trigger.
  if (Pointer::Ray()->IsOnUI() || !target.Instance || selectModeEnabled_) return;
  // The order decides what a press means: deleting comes before grouping, and grouping before
  // grabbing.
  if (IsAuthor() && DeleteModeOn() && target.Object) return DeleteObject(*target.Object);
  if (groupNodeSelectionModeEnabled_) return AddNodeToGroup();
  // The trigger needs a guide object. A hand-held camera without one can only be taken with the
  // grip, which leaves that test out.
  if (target.Object && MayGrab()) BeginGrab(Button::Trigger);
}

void GuidesGrabBehaviour::StartSecondaryGrab() {
  if (Pointer::Ray()->IsOnUI() || !hover_.Target().Instance || selectModeEnabled_) return;
  if (!(IsAuthor() && DeleteModeOn()) && MayGrab()) BeginGrab(Button::Grip);
}

// The target must have an instance; both callers check this first.
bool GuidesGrabBehaviour::MayGrab() const {
  const GuideTarget& target = hover_.Target();
  // A grab that exists blocks a new one, even if it is frozen by the menu, so the second button
  // cannot take the object over.
  if (grab_ || target.Instance->GuidesLockOn() || !target.IsMovable()) return false;
  return target.Object ? IsGrabbable(*target.Object) : target.IsHandHeldCamera();
}

void GuidesGrabBehaviour::BeginGrab(Button button) {
  ComponentInstance& instance = *hover_.Target().Instance;
  grabbedObject_ = hover_.Target().Object;
  // Listeners hear of the grab while the object still has its old parent and pose.
  if (grabbedObject_) AnnounceGrab(*grabbedObject_, true);
  hover_.HideBoundingBoxes();
  // Begun before the grab is built, as that hangs the object under a holder.
  if (ApplicationManager::Instance().IsTransitionMode()) roomTransition_.Begin(instance.Owner());
  if (button == Button::Trigger)
    grab_ = std::make_unique<GuideTriggerGrab>(*this, instance);
  else
    grab_ = std::make_unique<GuideGripGrab>(*this, instance);
  // Set last, when the grab is complete.
  heldBy_ = button;
}

// Only ghost parents, ghosts and shapes have such an event. Other objects, such as plain
// components, are grabbed without one.
void GuidesGrabBehaviour::AnnounceGrab(GuidesObject& object, bool isGrabbed) {
  if (object.IsGhostParent())
    GuideObjectEvents::OnGhostParentGrabStateChanged(isGrabbed, object.AsGhostParent());
  else if (object.IsGhost())
    GuideObjectEvents::OnGhostGrabStateChanged(isGrabbed, object.AsGhost());
  else if (object.IsShape())
    GuideObjectEvents::OnShapeGrabStateChanged(isGrabbed, object.AsShape());
}

void GuidesGrabBehaviour::StopPrimaryGrab() {
  // Only the button that began the grab ends it: letting go of the grip during a trigger grab
  // changes nothing. After the menu has frozen a grab, releasing the trigger has no effect either.
  if (heldBy_ == Button::Trigger) DropGrabbedObject();
}

void GuidesGrabBehaviour::StopSecondaryGrab() {
  if (heldBy_ == Button::Grip) DropGrabbedObject();
}

void GuidesGrabBehaviour::DropGrabbedObject() {
  if (!grab_) return;
  heldBy_ = Button::None;
  // The member is empty before Release runs, so a drop called from within it returns at once and
  // nothing is released twice.
  std::exchange(grab_, nullptr)->Release();
  roomTransition_.End();
  // The pointer may still rest on the same object, whose marks were hidden when the grab began.
  hover_.Refresh();
  // Announced last, when the object is back under its parent and the move is recorded.
  if (GuidesObject* object = std::exchange(grabbedObject_, nullptr)) AnnounceGrab(*object, false);
}

void GuidesGrabBehaviour::LetGoOf(GuidesObject& object) {
  DropGrabbedObject();  // what is held may be a part or a ghost of it
  // The hover may still point at the object or at a part of it, and would otherwise keep marking
  // it.
  hover_.Clear();
  GuidesManipulationHandler::EndManipulationIfManipulatedObject(object);
}

void GuidesGrabBehaviour::LetGoOfEverything() {
  DropGrabbedObject();
  hover_.Clear();
  if (GuidesManipulationHandler::IsManipulating()) GuidesManipulationHandler::EndManipulation();
}

// What the trigger holds freezes while the menu is open, and is set down and recorded when the menu closes.
void GuidesGrabBehaviour::OnOverlayMenuActiveStateChanged(bool isOpen) {
  // Only a trigger grab waits for the menu to close. A grip grab is dropped as the menu opens, and
  // on closing there may be nothing left to drop.
  if (isOpen && heldBy_ == Button::Trigger)
    heldBy_ = Button::None;
  else
    DropGrabbedObject();
}

// The author's trigger --------------------------------------------------------------------------------

void GuidesGrabBehaviour::TryHighlightingObject() {
  // The first press uses up the flag and the timer gives it back: after a press at 0 s, one at 0.3
  // s is ignored and does not prolong the wait, and one at 0.6 s counts again. Group selection
  // returns before the flag is touched.
  if (groupNodeSelectionModeEnabled_ || !std::exchange(canSelectObject_, false)) return;
  CallAfter(kHighlightPause, [this] { canSelectObject_ = true; });
  if (!IsAuthor() || DeleteModeOn() || selectModeEnabled_) return;
  // Over a panel the hover has no target, so the ray is asked directly.
  if (Pointer::Ray()->IsOnUI()) return HighlightMediaItem(Pointer::Ray()->FocusedObject());

  GuidesObject* object = hover_.Target().Object;
  // A part without a guide object of its own stands for the assembly around it.
  if (const ComponentInstance* part = hover_.Target().Instance; !object && part)
    object = part->Owner().GetInParents<GuideAssembly>();
  if (!object) return;
  // For an assembly the focused mesh goes along, to tell which piece of it was meant.
  HighlightedObjectOutlineEffectManager::HighlightHoveredObject(
      object, object->IsAssembly() ? hover_.FocusedObject() : nullptr);
}

void GuidesGrabBehaviour::DeleteObject(GuidesObject& object) {
  // A ghost is removed through its parent, which owns the operation. Nodes, groups and other kinds
  // not named here are left alone.
  if (object.IsGhost())
    object.AsGhost()->Parent()->DeleteGhost(*object.AsGhost());
  else if (object.IsComponent() || object.IsShape() || object.IsAnimatedModel() || object.IsToolActivator())
    object.Delete();
}

void GuidesGrabBehaviour::AddNodeToGroup() {
  // An instance need not belong to a node; then the press only gets the failure sound.
  CADNode* node = AssemblyMethods::NodeAt(hover_.Target().Instance->Owner());
  if (!node) return PlayVerdict(false);
  if (groupHandler_) groupHandler_->AddNode(*node, false);
  // The pointer has not moved, but the node may now belong to a group, which makes it another
  // target.
  hover_.Refresh();
}

// Selecting -------------------------------------------------------------------------------------------

void GuidesGrabBehaviour::SelectObject() {
  const GuideTarget& target = hover_.Target();
  GuidesObject* object = target.Object;
  // The focused object has to exist, since its name serves as the label when the target has no
  // guide object.
  if (Pointer::Ray()->IsOnUI() || !hover_.FocusedObject()) return;
  // Lets through ghost parents and bare parts of an assembly. A press on anything else is not
  // judged at all, not even as wrong.
  if (object ? !object->IsGhostParent() : !target.Instance) return;

  // Right only if this very part still has to be selected; a bare part is always a wrong answer.
  const bool isRight = object && object->AsGhostParent()->SelectionRequired();
  PlayVerdict(isRight);
  if (isRight) {
    object->AsGhostParent()->Select();
    return GuidesUI::StepPanel()->WriteActionsRequiredPanel();
  }
  // A wrong pick gets a label with its name, if it has a node to attach it to. The message below
  // appears either way.
  if (MeshNodeViewModel* node = LabelledNode(target))
    LabelManager::Instance->GenerateLabelOnSelection(false, node,
                                                     object ? object->Name() : hover_.FocusedObject()->Name());
  GuidesUI::StepPanel()->ShowIncorrectActionPanel(INCORRECT_SELECTION_TEXT);
}

void GuidesGrabBehaviour::EndSelectObject() {
  Pointer::Ray()->SetPointerVisible(true);
}

}  // namespace brindlow
