/*
 * Lets an object follow the hand through a holder, and corrects its pose in each frame where its
 * constraints ask for it. The hand moves the holder, while the object keeps a fixed pose below it,
 * from which the constrained pose is worked out afresh. Setting down is one last Update, so the
 * object ends where the hand has it at release.
 */
#include "guides/hands/GuideGripGrab.h"

#include "engine/math/Math.h"
#include "guides/hands/GuidesGrabBehaviour.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/SceneUpdates.h"
#include "layoutmodel/constraints/ConstraintRules.h"
#include "manipulation/Pointer.h"

namespace brindlow {
namespace {

// Applies the limits, then the locks. Locks fix Euler angles, which agree with the limits' angles only while the object
// is turned about one axis.
engine::Quat Constrained(engine::Quat rotation, const TransformConstraints& constraints) {
  rotation = ConstraintRules::LimitedRotation(rotation, constraints);
  if (!constraints.HasRotationalLock()) return rotation;

  engine::Vec3 angles = engine::ToAngles(rotation);
  // A locked axis gets its original angle back and the others keep theirs: if only the second is
  // locked at 90, (10, 75, 5) becomes (10, 90, 5).
  for (const auto axis : TransformConstraints::kAxes)
    if (const int i = TransformConstraints::Index(axis); constraints.LockRotationIn(axis))
      angles[i] = constraints.OriginalRotationEuler()[i];
  return engine::FromAngles(angles);
}

}  // namespace

GuideGripGrab::GuideGripGrab(GuidesGrabBehaviour& hand, ComponentInstance& instance)
    : GuideGrab(hand, instance), isInScenery_(instance.Scenery()) {
  // An earlier trigger grab may have moved the shared tracking point away from the hand.
  hand.TrackingPoint()->SetLocalPose(engine::Vec3(0), engine::kNoRotation);
  hold_.Take(*holder_, *hand.TrackingPoint());
  Carry();
  // Read after Carry, because only then are the local values relative to the holder.
  inHand_ = {instance.Owner().LocalPosition(), instance.Owner().LocalRotation()};
  Pointer::Hand()->SetBlockTrigger(true);
}

void GuideGripGrab::Update() {
  hold_.Follow();
  if (!hold_.IsFollowing()) return;
  const TransformConstraints* constraints = instance_->Constraints().get();
  if (!constraints || !constraints->HasConstraint()) return;
  engine::SceneObject& object = instance_->Owner();
  // Starts from the unconstrained pose, or the corrections of earlier frames would add up and the
  // object would drift from the hand.
  object.SetLocalPose(inHand_.position, inHand_.rotation);

  const engine::Vec3 reference = constraints->UseLocalOriginalPositions ? constraints->LocalOriginalPosInGlobal()
                                                                        : constraints->OriginalPosition();
  engine::Vec3 position = object.Position();
  for (const auto axis : TransformConstraints::kAxes)
    if (const int i = TransformConstraints::Index(axis); constraints->LockManipulationIn(axis))
      position[i] = reference[i];
  object.SetPose(position, Constrained(object.Rotation(), *constraints));
}

void GuideGripGrab::OnReleased() {
  if (GestureHandler* gestures = Pointer::Hand()) gestures->SetBlockTrigger(false);
  if (GazeRayHandler* ray = Pointer::Ray()) ray->SetPointerVisible(true);
  if (instance_ && isInScenery_) SceneUpdates::MeshesMoved(instance_->Owner());
}

}  // namespace brindlow
