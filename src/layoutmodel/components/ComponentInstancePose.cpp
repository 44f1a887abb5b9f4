// How a component is moved, reset and published.
#include "engine/math/Math.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/Hierarchy.h"
#include "layoutmodel/components/SceneUpdates.h"
#include "layoutmodel/IComponentPlaces.h"
#include "layoutmodel/LayoutActions.h"
#include "layoutmodel/swap/OriginalComponentModel.h"
#include "layoutmodel/undo/MoveActions.h"
#include "layoutmodel/undo/UndoManager.h"
#include "shell/ApplicationManager.h"
#include "shell/SessionState.h"

namespace brindlow {

using engine::Clock;
using engine::Pose;
using engine::Quat;
using engine::Vec3;

namespace {

constexpr float kArrivalDistance = 0.01f;
constexpr float kArrivalAngle = 0.5f;
constexpr float kSmoothingSeconds = 0.1f;
constexpr float kTurnRate = 20;  // of the remaining angle, a second

// Moves the pose one frame towards the target. False when it has arrived.
bool StepTowards(Pose& pose, const Pose& target, Vec3& velocity) {
  // Position and rotation arrive separately, and each is set to the exact target once within its
  // threshold. On false the pose therefore equals the target.
  const bool isFar = glm::distance(pose.position, target.position) > kArrivalDistance;
  const bool isTurned = engine::AngleBetween(pose.rotation, target.rotation) > kArrivalAngle;
  pose.position = isFar ? engine::SmoothDamp(pose.position, target.position, velocity, kSmoothingSeconds, Clock::Step())
                        : target.position;
  // A frame of 0.02 s turns by 0.02 * 20 = 0.4 of the angle that is left; at 0.05 s the factor
  // reaches 1.
  pose.rotation = isTurned ? engine::Lerp(pose.rotation, target.rotation, Clock::Step() * kTurnRate) : target.rotation;
  return isFar || isTurned;
}

}  // namespace

// The pose is given relative to the original parent even while the component hangs elsewhere, so
// that it stays comparable with the starting pose.
Pose ComponentInstance::LayoutPose() const {
  if (originalModel_) originalModel_->FollowNow();
  return Hierarchy::PoseUnder(Owner(), OriginalParentTransform ? OriginalParentTransform.Get() : Owner().Parent());
}

Pose ComponentInstance::Place() const {
  const IComponentPlaces* places = IComponentPlaces::Instance;
  return places ? places->PlaceOf(*this) : LayoutPose();
}

// The detail stands in for the node's block, which may have been moved in the node. For who joined later, that may even
// have come after the detail.
Pose ComponentInstance::NodePose() const {
  const Pose now = Place();
  // DetailOf is dereferenced without a test, so this may only be called for a detail.
  const engine::SceneObject& block = Hierarchy::BlockOf(*DetailOf);
  if (&block == DetailOf) return now;
  // Solves "node times block equals detail" for the node. With nothing turned, a scale of 2, the
  // block at (1, 0, 0) and the detail at (5, 0, 0), the node is at (5 - 2 * 1, 0, 0) = (3, 0, 0).
  const Quat rotation = engine::Normalized(now.rotation * glm::inverse(block.LocalRotation()));
  return {now.position - rotation * (DetailOf->LocalScale() * block.LocalPosition()), rotation};
}

// The counterpart of LayoutPose. When the component hangs under another parent, the pose goes
// through world space, as it can't be used as a local one.
void ComponentInstance::SetLayoutPose(const Pose& pose) {
  const engine::SceneObject* frame = OriginalParentTransform;
  if (!frame || frame == Owner().Parent()) return SetLocalPose(pose);
  SetWorldPose({frame->ToWorld(pose.position), frame->Rotation() * pose.rotation});
}

// Sets what ResetToGhost returns to. originalRotation_, which ResetRotation uses, is left alone.
void ComponentInstance::UpdateStartingPositionAndRotation() {
  originalPosition_ = Owner().LocalPosition();
  layoutStartingRotation_ = Owner().LocalRotation();
}

void ComponentInstance::UpdateStartingPositionAndRotation(Vec3 position, Vec3 rotationDegrees) {
  originalPosition_ = position;
  layoutStartingRotation_ = engine::FromAngles(rotationDegrees);
}

// Setting the pose --------------------------------------------------------------------------------

void ComponentInstance::SetTransform(Vec3 position, Vec3 rotationDegrees, bool isAnimating) {
  // Stored before the choice, because FinishTransform reads the target from here.
  target_ = {position, engine::FromAngles(rotationDegrees)};
  isAnimating ? AnimateTo(target_) : FinishTransform();
}

void ComponentInstance::AnimateTo(const Pose& pose) {
  target_ = pose;
  // An inactive object jumps straight to the target instead of being animated.
  if (!Owner().IsActiveInHierarchy()) return FinishTransform();
  isAnimating_ = true;
  // A running animation is kept and merely follows the new target, so there are never two moving
  // the same object.
  if (!animation_) animation_ = StartRoutine(Animate());
}

void ComponentInstance::SetLocalPose(const Pose& pose) {
  // Ends a running animation: the loop in Animate stops at its next check, and the pose set here
  // stands.
  isAnimating_ = false;
  Owner().SetLocalPose(pose.position, pose.rotation);
  // The alternative models are moved before PoseChanged is raised, so its handlers find them in
  // their new place.
  if (originalModel_) originalModel_->RepositionAlternativeComponentModels();
  PoseChanged();
}

void ComponentInstance::SetWorldPose(const Pose& pose) {
  Owner().SetPose(pose.position, pose.rotation);
  // Reads the local pose back and sets it again for the sake of what SetLocalPose does besides:
  // ending the animation, moving the alternatives and raising the event.
  SetLocalPose({Owner().LocalPosition(), Owner().LocalRotation()});
}

void ComponentInstance::SetLocalUp(Vec3 up) {
  // Starts from originalRotation_ and not from the current one, so repeated calls don't add up.
  SetLocalPose({Owner().LocalPosition(), engine::FromTo(engine::kUp, up) * originalRotation_});
}

void ComponentInstance::EndTransformAnimation() {
  if (isAnimating_) FinishTransform();
}

void ComponentInstance::FinishTransform() {
  SetLocalPose(target_);
  MarkMoved();
  SceneUpdates::MeshesMoved(Owner());
}

engine::Routine ComponentInstance::Animate() {
  // Carried from frame to frame, as SmoothDamp needs the speed it reached last.
  Vec3 velocity(0);
  while (isAnimating_) {
    Pose pose{Owner().LocalPosition(), Owner().LocalRotation()};
    if (!StepTowards(pose, target_, velocity)) {
      // This clears isAnimating_ by way of SetLocalPose, so the loop ends unless a new target was
      // set meanwhile.
      FinishTransform();
      continue;  // a handler of PoseChanged may have set a new target
    }
    // Set on the object directly: SetLocalPose would clear isAnimating_ and end the animation
    // after one frame.
    Owner().SetLocalPose(pose.position, pose.rotation);
    if (originalModel_) originalModel_->RepositionAlternativeComponentModels();
    PoseChanged();
    co_await engine::NextFrame();
  }
  // Once after the loop, rather than in every frame of it.
  SceneUpdates::RenderMinimap();
}

bool ComponentInstance::HasComponentMoved() {
  // A component still under way is first put at its target, so asking this can move it. The answer
  // is then about the pose where it comes to rest.
  EndTransformAnimation();
  const Pose pose = LayoutPose();
  return !engine::AreEqual(pose.position, originalPosition_) || !engine::AreEqual(pose.rotation, originalRotation_);
}

// Publishing --------------------------------------------------------------------------------------

void ComponentInstance::UpdateTransform() {
  // Everything goes through the original, so that its id and its record are used, even when the
  // call comes on another instance.
  ComponentInstance& original = Original();
  if (SessionState::Instance().IsSharing()) original.PublishPose();
  original.MarkMoved();
}

void ComponentInstance::PublishPose() {
  ILayoutActionListener* listener = ApplicationManager::Instance().LayoutActionListener();
  // A negative id means that none has been assigned, and the others in the session couldn't tell
  // which component is meant.
  if (!listener || instanceId_ < 0) return;
  if (dynamic_cast<const LayoutComponentPointCloud*>(LinkedLayoutData())) return;  // everybody's reader places a scan
  const Pose pose = LayoutPose();
  listener->ComponentTransform(instanceId_, pose.position, engine::ToAngles(pose.rotation));
}

void ComponentInstance::MarkMoved() const {
  LayoutComponent* record = LinkedLayoutData();
  // Only an unchanged record becomes a moved one. A new one stays new, however often it is moved.
  if (record && record->Status == LayoutComponent::ComponentStatus::Unchanged)
    record->Status = LayoutComponent::ComponentStatus::Moved;
}

void ComponentInstance::SetTracking(bool isTracking, const GrabBehaviour* grabBehaviour) {
  // Letting go with one grab is ignored while another still holds the component.
  if (!isTracking && grabBehaviour && GetOtherActiveGrabBehaviour(grabBehaviour)) return;
  if (ComponentInstance& original = Original(); &original != this) return original.SetTracking(isTracking);
  if (BaseComponentManager::Instance)
    BaseComponentManager::Instance->NotifyComponentInstanceIsTrackingStateChanged(*this, isTracking);

  if (!isTracking) MarkMoved();
  // The pose is sent only with a valid id and a listener, although the manager has been told of
  // the change in either case.
  isTracking_ = isTracking && instanceId_ >= 0 && ApplicationManager::Instance().LayoutActionListener();
  if (isTracking_ && !tracking_ && Owner().IsActiveInHierarchy()) tracking_ = StartRoutine(Track());
}

engine::Routine ComponentInstance::Track() {
  // The pose goes out at most once per UPDATE_TIME, however high the frame rate.
  for (double due = Clock::Now() + UPDATE_TIME; isTracking_;) {
    if (Clock::Now() > due) {
      due = Clock::Now() + UPDATE_TIME;
      PublishPose();
    }
    co_await engine::NextFrame();
  }
  // Sent once more after the loop, since the last moves may have come between two sendings.
  PublishPose();
}

void ComponentInstance::ManipulationStart(bool ignoreUndo) {
  // Has to come before SetTracking, which sends nothing for a negative id.
  if (Scenery()) AssignInstanceId();
  if (!ignoreUndo) {
    ComponentInstance& original = Original();
    // A running animation is finished first, so that the undo step starts from a settled pose and
    // not from one in passing.
    original.EndTransformAnimation();
    // Kept until ManipulationEnd, so that start and end are measured under the same parent even if
    // the component is moved to another in between.
    undoParent_ = original.OriginalParentTransform ? original.OriginalParentTransform.Get() : Owner().Parent();
    const Pose start = Hierarchy::PoseUnder(Owner(), undoParent_);
    if (Scenery())
      undoAction_ = std::make_shared<MoveSceneryAction>(FullPath(), start.position, start.rotation);
    else
      undoAction_ = std::make_shared<MoveAction>(original.InstanceId(), start.position, start.rotation);
    UndoManager::Instance().SetState(false, false);
  }
  SetTracking(true);
}

void ComponentInstance::ManipulationEnd() {
  // Taking the action out leaves none behind, so a second call, or a start with ignoreUndo,
  // records no step.
  if (const std::shared_ptr<SingleMoveAction> record = std::exchange(undoAction_, nullptr)) {
    const Pose end = Hierarchy::PoseUnder(Owner(), undoParent_);
    record->SetRedoPosition(end.position, end.rotation);
    UndoManager::Instance().Record(record);
  }
  SetTracking(false);
  UndoManager::Instance().SetState(true, false);
}

// Resets ------------------------------------------------------------------------------------------

void ComponentInstance::ResetTo(const Pose& pose) {
  // The pose must be set before UpdateTransform, which reads the current one to publish it.
  SetLayoutPose(pose);
  UpdateTransform();
}

void ComponentInstance::ResetRotation() {
  ResetTo({LayoutPose().position, originalRotation_});
}

void ComponentInstance::ResetPosition() {
  ResetTo({originalPosition_, LayoutPose().rotation});
}

void ComponentInstance::ResetOriginalPositionRotation() {
  ResetTo({originalPosition_, originalRotation_});
}

// Goes back to the rotation in which the ghost is shown; ResetOriginalPositionRotation takes
// originalRotation_ instead.
void ComponentInstance::ResetToGhost() {
  ResetTo({originalPosition_, layoutStartingRotation_});
}

void ComponentInstance::ResetSceneryRotation(bool ghostReset) {
  const Pose pose = LayoutPose();
  const Quat rotation = ghostReset ? layoutStartingRotation_ : originalRotation_;
  const Vec3 centre = Owner().LocalScale() * BoxCentre();
  // Moves the part so that the centre of its box stays put while it turns. At (0, 0, 0) with a
  // half turn about the up axis and the centre at (1, 0, 0), that centre lies at (-1, 0, 0).
  // Without the turn, the part has to go to (-2, 0, 0) to keep it there.
  ResetTo({pose.position + pose.rotation * centre - rotation * centre, rotation});
}

// The centre of the box returns to where it started; the part keeps its rotation.
void ComponentInstance::ResetSceneryPosition() {
  const Quat rotation = LayoutPose().rotation;
  const Vec3 centre = Owner().LocalScale() * BoxCentre();
  // For a start at (0, 0, 0) without a turn, the box centre (1, 0, 0) and a half turn now, the
  // part goes to (1 + 1, 0, 0) = (2, 0, 0), which brings the centre back to (1, 0, 0).
  ResetTo({originalPosition_ + (layoutStartingRotation_ * centre - rotation * centre), rotation});
}

}  // namespace brindlow
