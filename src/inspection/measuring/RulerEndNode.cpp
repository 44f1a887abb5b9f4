/*
 * Ties an end of a ruler to a point on a part, and describes that point so that other users can
 * find it on their own copy of the part. AttachTo moves the attachment point below the part, and
 * SharedPoint reads it back in the part's model units. Pointing at the end either offers it to the
 * measuring tool for dragging or shows its tip, depending on CanModify.
 */
#include "inspection/measuring/RulerEndNode.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/physics/Collider.h"
#include "inspection/measuring/MeasurementBehaviour.h"
#include "inspection/measuring/PrecisePoint.h"
#include "inspection/measuring/RulerLine.h"
#include "layoutmodel/components/SceneryAssembly.h"
#include "model/tree/MeshNodeViewModel.h"
#include "ui/tooltips/TextTipBehaviour.h"

namespace brindlow {

using engine::Reach;
using engine::SceneObject;
using engine::Vec3;

COMPONENT(RulerEndNode, FIELD(attachmentPoint_).Required(), FIELD(textTip_))

void RulerEndNode::AttachTo(SceneObject& parent, Vec3 localPosition) {
  if (!attachmentPoint_) return;
  // The local pose is kept, since the position is overwritten next and the world pose doesn't
  // matter.
  if (attachmentPoint_->Parent() != &parent) attachmentPoint_->SetParent(&parent, engine::KeepPose::Local);
  attachmentPoint_->SetLocalPosition(localPosition);
}

StringVector3Struct RulerEndNode::SharedPoint() const {
  const SceneObject* holder = AttachmentPointParent();
  if (!holder) return {};
  const auto* part = holder->GetInParents<MeshNodeViewModel>(Reach::InactiveToo);
  // A part without an instance name is represented by its direct parent, if that one is a named
  // part.
  if (part && part->InstanceName().empty() && part->Owner().Parent())
    part = part->Owner().Parent()->Get<MeshNodeViewModel>();
  // Without a named part the path stays empty and the world position is sent.
  if (!part || part->InstanceName().empty()) return {{}, attachmentPoint_->Position()};

  // In a scenery the path also names the mesh, because single meshes can be split off and moved.
  const bool namesMesh = SceneryAssembly::Around(*holder) && holder->Parent() == &part->Owner();
  const SceneObject& named = namesMesh ? *holder : part->Owner();
  // The point is sent in model units, so the scale at which this user sees the part drops out.
  // With a unit scale of 0.001, a local 0.25 is sent as 250.
  const glm::dvec3 point = PrecisePositionIn(*attachmentPoint_, &named);
  return {part->InstanceName() + (namesMesh ? holder->Name() : ""),
          Vec3(point / static_cast<double>(MeasurementBehaviour::UnitScaleOf(named)))};
}

void RulerEndNode::SetCollidable(bool isCollidable) {
  if (auto* collider = Owner().Get<engine::Collider>()) collider->SetEnabled(isCollidable);
}

void RulerEndNode::OnGazeEnter(IGazeRay* ray) {
  if (!canModify_) {
    if (textTip_) textTip_->ShowTip(ray);
  } else if (MeasurementBehaviour::Instance) {
    MeasurementBehaviour::Instance->OnEndPointedAt(*this, ray);
  }
}

void RulerEndNode::OnGazeExit(IGazeRay* ray) {
  if (textTip_) textTip_->HideTip();
  if (MeasurementBehaviour::Instance) MeasurementBehaviour::Instance->OnEndLeft(ray);
}

void RulerEndNode::OnDestroy() {
  // The attachment point lies below the measured part, so it wouldn't go away together with the
  // ruler.
  if (attachmentPoint_) Owner().World().Destroy(attachmentPoint_.Get());
}

}  // namespace brindlow
