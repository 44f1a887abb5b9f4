/*
 * Lets a guide object be moved to the places a step asks for, shown by transparent copies of it,
 * its ghosts. LoadGhosts makes them from the step's record, and targetGhost_ is the one to be
 * reached next. A release near the target in place and angle leads to SnapToGhost, and so does the
 * end of an automatic move. There the object takes the ghost's pose, progress is reported and the
 * ghost is destroyed; the last ghost marks the final position. UnloadAStep saves the step and
 * clears what is left. In author mode a release never snaps.
 */
#include "guides/objects/GhostParent.h"

#include <ranges>

#include "engine/app/DesktopView.h"
#include "engine/core/Layers.h"
#include "engine/core/World.h"
#include "engine/math/Math.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesManager.h"
#include "guides/model/playback/AutoPlaybackManager.h"
#include "guides/model/ProgressTracker.h"
#include "guides/model/StepTracker.h"
#include "guides/objects/GuideAssembly.h"
#include "guides/objects/GuideAssemblyNode.h"
#include "guides/objects/GuideModelsManager.h"
#include "guides/objects/GuideObjectEvents.h"
#include "guides/objects/GuidesGhost.h"
#include "guides/objects/LabelManager.h"
#include "guides/objects/ToolActivator.h"
#include "guides/ui/AnimationCurves.h"
#include "guides/ui/GuideSnapCommentManager.h"
#include "guides/ui/GuidesUI.h"
#include "guides/ui/StepPanel.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/constraints/TransformConstraints.h"
#include "manipulation/MoveStart.h"
#include "model/ModelMaterials.h"
#include "model/ObjectDuplicator.h"
#include "model/tree/MeshNodeViewModel.h"
#include "shell/SceneObjectExtensions.h"
#include "ui/feedback/AudioFeedbackManager.h"
#include "ui/messages/ErrorPanelViewModel.h"

namespace brindlow {

using engine::Guid;
using engine::SceneObject;
using engine::Vec3;

namespace {

constexpr float kSnapAngle = 30;    // degrees
constexpr float kDeskDepth = 0.1f;  // metres

ProgressTracker& Progress() {
  return GuidesManager::Instance->ProgressTracker();
}

// At a desk nobody sees how far away a part is, so its box is also tried nearer to the distance of its ghost.
Vec3 MovedInDepth(Vec3 centre, Vec3 toGhost) {
  const Vec3 sight = engine::Normalized(centre - engine::Camera::Main()->Owner().Position());
  // Only the part of toGhost along the line of sight counts, so a sideways miss stays a miss. With
  // the ghost 0.3 m further away the centre moves 0.1 m, with 0.05 m it moves the full 0.05 m.
  return centre + sight * glm::clamp(glm::dot(toGhost, sight), -kDeskDepth, kDeskDepth);
}

}  // namespace

void GhostParent::OnWake() {
  GuideObjectEvents::OnGhostParentGrabStateChanged.Add(this, &GhostParent::OnGrabStateChanged);
}

void GhostParent::OnDestroy() {
  ClearGhosts();
  GuidesObject::OnDestroy();
}

void GhostParent::Delete() {
  // Comes before the base call, because the ghosts' records are removed only while the object
  // still has its own.
  DeleteGhostsOnAllSteps();
  GuidesObject::Delete();
}

// Steps -----------------------------------------------------------------------------------------------

void GhostParent::LoadConstraints(SceneObject* parent, bool useLocalPositions) {
  std::optional<TransformConstraints> constraints = DataManager().GetConstraints(*this);
  if (!constraints) return;
  constraints->SetParent(parent);
  constraints->SetSectioningAllowed(false);
  // Without a parent there is nothing for positions to be local to, so the wish is dropped.
  constraints->UseLocalOriginalPositions = useLocalPositions && parent;
  compInstance_->SetTransformConstraints(std::make_shared<TransformConstraints>(*constraints));
}

// Gives a new node its visibility on every step and its present pose up to the current one. With
// steps A to D, a top node first shown on B and C open, the node is hidden on A and visible from B
// on, and the pose goes to A, B and C but not to D.
void GhostParent::FillStepsOfNewNode(GuideAssemblyNode* topNode) {
  const bool beginsHere = !topNode || topNode == this;
  const Guid firstShown = beginsHere ? CurrentStep() : DataManager().GetFirstActiveStepOfAssemblyNode(*topNode);
  bool isShown = false, isToCome = false;
  for (const Guid step : DataManager().Steps()) {
    isShown = isShown || step == firstShown;
    DataManager().SetVisibilityStateOnStep(*this, isShown, step);
    if (!isToCome) CopyCurrentPositionToGivenStep(step, false);
    isToCome = isToCome || step == CurrentStep();
  }
}

void GhostParent::LoadPoseIfStored(Guid stepId) {
  // A stored position equal to zero means that the step holds no pose for the object.
  if (!engine::AreEqual(DataManager().GetPosition(*this, stepId), Vec3(0))) return LoadPose(stepId);
  if (IsAuthorMode() || StepTracker::Instance->Direction() != StepChangeType::Forward) LoadPoseOfStepsBefore();
  // Noted so that StandsWhereItWasLeft can tell later whether the object has been moved during
  // this step.
  leftAt_ = {activeTransform_->Position(), activeTransform_->Rotation()};
}

// A trainee who goes on finds it where they left it. Anybody else finds it where the steps before leave it once their
// ghosts are reached.
void GhostParent::LoadPoseOfStepsBefore() {
  for (const Guid step : std::views::reverse(StepTracker::Instance->PreviousSteps())) {
    if (DataManager().GetAssembledState(*this, step)) return;  // what carries it there may have moved since
    // The first final pose found wins. If no step has one, the object stays where it is.
    const std::optional<engine::Pose> pose = DataManager().GetFinalPose(*this, step);
    if (pose) return activeTransform_->SetPose(pose->position, pose->rotation);
  }
}

bool GhostParent::StandsWhereItWasLeft() const {
  // The tolerances absorb rounding: a shift of 0.05 mm still counts as untouched, one of 1 mm
  // doesn't. An object with ghosts never counts as left alone.
  constexpr float kMoved = 0.0001f, kTurned = 0.1f;  // metres, degrees
  return leftAt_ && !HasGhost() && glm::distance(activeTransform_->Position(), leftAt_->position) < kMoved &&
         engine::AngleBetween(activeTransform_->Rotation(), leftAt_->rotation) < kTurned;
}

// The open step is to look like those that its pose is copied to.
void GhostParent::CopyToPreviousSteps() {
  leftAt_.reset();
  GuidesObject::CopyToPreviousSteps();
}

void GhostParent::CopyToFutureSteps() {
  leftAt_.reset();
  GuidesObject::CopyToFutureSteps();
}

void GhostParent::LoadGhosts(Guid stepId) {
  const int count = DataManager().GetNumberOfGhosts(*this, stepId);
  // The ghosts are copied from the object as it stands, so it is switched on before they are made.
  if (count > 0 && !isCurrentlyActive_) SetActiveState(true);
  for (int i = 0; i < count; ++i) DataManager().SendGhostData(*this, *CreateGhost(false), stepId, i);
  if (count > 0) SetActiveState(true);  // a part with ghosts is drawn though its assembly may be hidden
}

void GhostParent::FinishStepLoad(Guid stepId) {
  const bool wasRequired = selectionRequired_;
  selectionRequired_ = canBeSelected_ = DataManager().GetSelectionRequiredValue(*this, stepId);
  // As with ghosts, it has to be found.
  if (selectionRequired_ || wasRequired) SetActiveState(selectionRequired_ || isCurrentlyActive_);
  // A required selection holds the label back until Select shows it, or the step would give itself
  // away. Otherwise a trainee sees the label at once, except during playback or when it is already
  // there.
  if (selectionRequired_) {
    Progress().AddToSelectionRequirementsThisStep(*this);
  } else if (!IsAuthorMode() && !AutoPlaybackManager::IsOn() && DataManager().LabelShouldBeShowing(*this, stepId)) {
    if (!LabelManager::Instance->LabelAlreadyGenerated(LabelledNode())) ShowSelectionLabel();
  }
  canBeActivated_ = true;
  finalPositionReached_ = false;
  GuideObjectEvents::Changed(*this);
}

void GhostParent::UnloadAStep(Guid stepId) {
  // Saved first, so that the jump to the last ghost below doesn't get into this step's record.
  SaveData(stepId);
  leftAt_.reset();
  // It has been there if the step was done on an earlier visit, and is on its way if a tool moves it.
  const bool isDone = !IsAuthorMode() && Progress().StepComplete() && !Progress().CurrentStepFailed();
  // The next step may have no pose for the object, and going forward a trainee then finds it where
  // this step leaves it.
  if (isDone && HasGhost() && LastGhost()->IsRequired())
    activeTransform_->SetPose(LastGhost()->Owner().Position(), LastGhost()->Owner().Rotation());
  ClearGhosts();
}

// Selection -------------------------------------------------------------------------------------------

void GhostParent::Select() {
  // Only the first selection shows the label; canBeSelected_ then stays off until the requirement
  // is set again.
  if (selectionRequired_ && std::exchange(canBeSelected_, false)) ShowSelectionLabel();
}

void GhostParent::ShowSelectionLabel() {
  if (LabelledNode()) LabelManager::Instance->GenerateLabelOnSelection(true, LabelledNode(), name_);
}

void GhostParent::SetSelectionRequirement(bool required, bool updateData) {
  selectionRequired_ = canBeSelected_ = required;
  SetActiveState(required || isCurrentlyActive_);
  if (required) Progress().AddToSelectionRequirementsThisStep(*this);
  if (updateData) DataManager().SetSelectionRequired(*this, CurrentStep(), required);
}

// Ghosts ----------------------------------------------------------------------------------------------

GuidesGhost* GhostParent::LastGhost() const {
  return HasGhost() ? ghostsThisStep_.back().Get() : nullptr;
}

void GhostParent::SetTargetGhost(GuidesGhost* ghost) {
  targetGhost_ = ghost;
}

void GhostParent::AddToGhostsThisStep(GuidesGhost& ghost) {
  ghostsThisStep_.emplace_back(&ghost);
}

void GhostParent::RemoveFromGhostsThisStep(GuidesGhost& ghost) {
  // Entries whose ghost no longer exists go too, so the next target isn't taken from a dead one.
  std::erase_if(ghostsThisStep_, [&](const auto& listed) { return !listed || listed.Get() == &ghost; });
  // The target moves on only if it is the ghost being removed; taking out a later one leaves it
  // alone.
  if (targetGhost_.Get() == &ghost) targetGhost_ = HasGhost() ? ghostsThisStep_.front().Get() : nullptr;
}

GuidesGhost* GhostParent::CreateGhost(bool newGhost) {
  GuideModelsManager::Instance->IncreaseModelCount();
  SceneObject* copy =
      ObjectDuplicator::DuplicateObject(*activeTransform_, true, ModelMaterials::Current().TransparentMaterial);
  if (!copy) throw std::runtime_error(fmt::format("{} is on a layer from which no ghost can be made.", name_));
  SceneObjectExtensions::SetLayerRecursively(copy, engine::kCadModelLayer);
  auto* ghost = copy->Add<GuidesGhost>();
  ghost->Initialise(*this);
  // A ghost from a record gets its data through SendGhostData after this call. What follows is
  // only for one newly added.
  if (!newGhost) return ghost;

  ghost->ShowAsNew();
  // A top node's ghost is set at least one metre ahead so that it doesn't coincide with the whole
  // assembly: a viewing distance of 0.4 gives 1 metre, one of 2.5 gives 2.5.
  if (IsAssemblyNode() && AsAssemblyNode()->IsTopNode())
    copy->SetPosition(Owner().Position() + std::max(1.0f, ViewingDistance(Bounds())) * Owner().Forward());
  if (DataManager().GetConstraints(*this)) {  // they might keep the object from its ghost
    compInstance_->Constraints()->ResetConstraints();
    DataManager().SaveConstraints(*this);
  }
  return ghost;
}

void GhostParent::DeleteGhost(GuidesGhost& ghost) {
  GuideObjectEvents::Deleting(ghost);
  if (ToolActivator* activator = ghost.PairedActivator()) activator->Delete();
  ghost.SetActiveState(false);
  Progress().RemoveFromGhostsThisStep(ghost);
  Owner().World().Destroy(&ghost.Owner());
  for (const auto& left : ghostsThisStep_) left->SetActiveState(true);  // renames it after its new index
  GuidesUI::StepPanel()->WriteActionsRequiredPanel();
  GuideObjectEvents::Changed(*this);
}

void GhostParent::DeleteGhosts() {
  // Runs over a copy, because each deletion takes an entry out of ghostsThisStep_.
  for (const auto& ghost : std::vector(ghostsThisStep_))
    if (ghost) DeleteGhost(*ghost);
}

void GhostParent::ClearGhosts() {
  // Both routines work towards targetGhost_, so they are stopped before it is cleared.
  autoMove_.Stop();
  snapCheck_.Stop();
  targetGhost_ = nullptr;
  // The member list is already empty while the ghosts are switched off, so nothing that this sets
  // off can change the list under the loop.
  for (const auto& ghost : std::exchange(ghostsThisStep_, {})) {
    if (!ghost) continue;
    ghost->SetActiveState(false);
    Owner().World().Destroy(&ghost->Owner());
  }
}

void GhostParent::PutGhostsAway() {
  SaveData(CurrentStep());
  // Unlike a plain ClearGhosts, this also takes the ghosts out of the step's progress, as the step
  // goes on without them.
  for (const auto& ghost : ghostsThisStep_) Progress().RemoveFromGhostsThisStep(*ghost);
  ClearGhosts();
  selectionRequired_ = canBeSelected_ = false;
}

// The counterpart of PutGhostsAway: ghosts are made from the record only if there are none, so
// they aren't doubled, and FinishStepLoad restores the selection requirement.
void GhostParent::BringGhostsBack() {
  if (!HasGhost()) LoadGhosts(CurrentStep());
  FinishStepLoad(CurrentStep());
  UpdateToolActivators();
}

void GhostParent::UpdateToolActivators() {
  for (ToolActivator* activator : DataManager().ToolActivatorsOf(*this, CurrentStep()))
    activator->UpdateRequirement(CurrentStep());
  GuidesUI::StepPanel()->WriteActionsRequiredPanel();
}

// The present step's ghosts may not be in its record yet.
void GhostParent::DeleteGhostsOnAllSteps() {
  // Without a record there are no stored ghosts to remove, only those in the scene.
  if (!HasRecord()) return ClearGhosts();
  DeleteGhosts();
  DataManager().RemoveGhostsOnAllSteps(*this);
}

void GhostParent::CopyGhostPosition() {
  if (HasGhost()) DataManager().CopyGhostPosition(*this);
}

void GhostParent::CreateGhostOnPreviousStep() {
  DataManager().AddGhostOnPreviousStep(*this);
}

// Snapping --------------------------------------------------------------------------------------------

void GhostParent::OnGrabStateChanged(bool isGrabbed, GhostParent* grabbed) {
  // The event is shared by the ghost parents, so each has to pick out its own grabs. Without a
  // target there is nothing to snap to.
  if (grabbed != this || !targetGhost_) return;
  if (isGrabbed) takenAt_ = activeTransform_->Position();
  targetGhost_->SetVisualsActive(!isGrabbed);
  if (!isGrabbed && !snapCheck_) snapCheck_ = StartRoutine(CheckSnap());
}

engine::Routine GhostParent::CheckSnap() {
  // Waiting for the end of the frame lets the test see the pose in which the release finally
  // leaves the object.
  co_await engine::EndOfFrame();
  if (!IsAuthorMode() && WithinTargetGhostBounds()) SnapToGhost();
}

bool GhostParent::WithinTargetGhostBounds() const {
  if (!targetGhost_) return false;
  // The cheap test comes first and spares the physics query. A turn of 29 degrees passes, one of
  // 30 doesn't.
  if (engine::AngleBetween(activeTransform_->Rotation(), targetGhost_->Owner().Rotation()) >= kSnapAngle) return false;

  // No ray of a trainee meets a ghost, so its colliders are off.
  auto switchedOn = targetGhost_->Owner().GetAllBelow<engine::Collider>(engine::Reach::InactiveToo);
  // Keeps only the colliders that were off, so that those already on aren't switched off at the
  // end.
  std::erase_if(switchedOn, [](const engine::Collider* collider) { return collider->IsEnabled(); });
  // Between here and the loop that switches them off again there must be no return, or rays would
  // go on meeting the ghost.
  for (engine::Collider* collider : switchedOn) collider->SetEnabled(true);
  const engine::Bounds box = Bounds();
  const auto touchesAt = [&](Vec3 centre) {
    // The box also meets other objects nearby, so a hit counts only if its collider belongs to the
    // target ghost.
    const auto touched = engine::Physics::OverlapBox(centre, box.Extents(), activeTransform_->Rotation());
    return std::ranges::any_of(touched, [&](const engine::Collider* collider) {
      return collider->Owner().GetInParents<GuidesGhost>() == targetGhost_.Get();
    });
  };
  const Vec3 place = activeTransform_->Position(), toGhost = targetGhost_->Owner().Position() - place;
  // A mere click moves nothing, and must not do the step.
  const bool mayDifferInDepth =
      engine::DesktopView::IsInUse() && glm::distance(place, takenAt_) >= MoveStart::kLeastTravel;
  const bool isTouching =
      touchesAt(box.Centre()) || (mayDifferInDepth && touchesAt(MovedInDepth(box.Centre(), toGhost)));
  for (engine::Collider* collider : switchedOn) collider->SetEnabled(false);
  return isTouching;
}

// Ghosts reached in order are used up one by one: with three of them, the first two snaps only
// move the target on, and the third sets finalPositionReached_.
void GhostParent::SnapToGhost() {
  // Held separately, because switching the ghost off below passes targetGhost_ on to the next one.
  GuidesGhost* reached = targetGhost_;
  if (!reached) return;
  activeTransform_->SetPose(reached->Owner().Position(), reached->Owner().Rotation());
  compInstance_->UpdateTransform();
  // Has to be asked while the ghost is still listed; afterwards LastGhost would give another one
  // or null.
  const bool isLast = reached == LastGhost();
  reached->SetActiveState(false);  // the first of the rest becomes the target
  Progress().GhostReached(*reached);
  Owner().World().Destroy(&reached->Owner());
  if (isLast) {
    finalPositionReached_ = true;
    OnFinalPositionReached();
  }
  for (const auto& ghost : ghostsThisStep_) ghost->SetVisualsActive(true);

  if (AudioFeedbackManager* sounds = AudioFeedbackManager::Instance())
    sounds->Tap(engine::Camera::Main()->Owner().Position());
  GuidesUI::StepPanel()->WriteActionsRequiredPanel();
  if (!reached->SnapCommentText().empty())
    GuideSnapCommentManager::Instance->SnapEventPanel()->ShowError("Success", reached->SnapCommentText());
}

// Auto-move -------------------------------------------------------------------------------------------

void GhostParent::SetAsAutoMover(bool isAutoMover) {
  for (auto* renderer : Owner().GetAllBelow<engine::MeshRenderer>())
    renderer->Owner().SetTag(isAutoMover ? "AutoMover" : "Untagged");
  canBeActivated_ = true;
}

void GhostParent::ActivateAutoMove(bool triggerOthers) {
  const bool isPlayback = AutoPlaybackManager::IsOn();
  // Outside playback a move can't be started twice: canBeActivated_ stays off until MoveTo has
  // arrived. Playback may start one at any time, which is why a running move is stopped first.
  if (!targetGhost_ || (!canBeActivated_ && !isPlayback)) return;
  canBeActivated_ = false;
  targetGhost_->SetVisualsActive(false);
  autoMove_.Stop();
  autoMove_ = StartRoutine(MoveTo(targetGhost_->Owner().Position(), targetGhost_->Owner().Rotation()));
  if (triggerOthers && !isPlayback) TriggerLinkedAutoMovers();
}

bool GhostParent::IsMovingTo(const GuidesGhost& ghost) const {
  return autoMove_.IsRunning() && targetGhost_.Get() == &ghost;
}

void GhostParent::TriggerLinkedAutoMovers() {
  GuideAssembly* assembly = OwningAssembly();
  if (!assembly || !assembly->TopNode() || !assembly->TopNode()->LinkAutomovers()) return;
  for (GuidesGhost* ghost : Progress().GetOtherAutomoversInAssembly(*assembly)) {
    if (ToolActivator* activator = ghost->PairedActivator()) {
      activator->SetActiveState(false);
      activator->Activate(false);
    }
    // Passing false keeps the linked objects from triggering each other in turn without end.
    ghost->Parent()->ActivateAutoMove(false);
  }
}

engine::Routine GhostParent::MoveTo(Vec3 position, engine::Quat rotation) {
  constexpr float kArrived = 0.001f;  // metres
  const AnimationCurves& curves = *AnimationCurves::Instance;
  const engine::Pose start{activeTransform_->Position(), activeTransform_->Rotation()};
  const float distance = glm::distance(start.position, position);
  // The distance becomes a share of the span between DISTANCE_FOR_MIN_TIME and
  // DISTANCE_FOR_MAX_TIME, and the curve's value at that share picks a time between the two travel
  // times.
  const float seconds =
      engine::Lerp(MIN_AUTOMOVE_TRAVEL_TIME, MAX_AUTOMOVE_TRAVEL_TIME,
                   curves.LinearFlat().At(engine::InverseLerp(DISTANCE_FOR_MIN_TIME, DISTANCE_FOR_MAX_TIME, distance)));
  const engine::AnimationCurve easing = curves.FlatNegativeQuadratic();
  // May end up to a millimetre short, as SnapToGhost then sets the exact pose. An object that
  // starts within that distance skips the loop and gets even its rotation from there.
  for (float elapsed = 0; elapsed < seconds && glm::distance(activeTransform_->Position(), position) > kArrived;) {
    elapsed += engine::Clock::Step();
    // The pose is worked out from the start and the elapsed time, not from the last frame's pose,
    // so the frame rate doesn't change the path. After 1 of 2 seconds the curve is read at 0.5.
    const float share = easing.At(engine::Clamp01(elapsed / seconds));
    activeTransform_->SetPose(engine::Lerp(start.position, position, share),
                              engine::Slerp(start.rotation, rotation, share));
    co_await engine::NextFrame();
  }
  SnapToGhost();
  canBeActivated_ = HasGhost();  // the next ghost may ask for a tool too
}

}  // namespace brindlow
