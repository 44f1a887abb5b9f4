/*
 * Stores each component's pose relative to a pivot once, then derives world poses from it whenever
 * the pivot is set.
 */
#include "layout/alignment/RigidMove.h"

#include "engine/math/Math.h"
#include "layoutmodel/components/ComponentInstance.h"

namespace brindlow {

RigidMove::RigidMove(std::span<ComponentInstance* const> components, const engine::Pose& pivot) : pivot_(pivot) {
  // The inverse rotation expresses offsets in the pivot's own axes. With an unturned pivot at x =
  // 1, a component at x = 3 is stored as 2; turning the pivot 180 degrees about y then puts it at
  // x = -1.
  const engine::Quat toPivot = glm::inverse(pivot.rotation);
  for (ComponentInstance* component : components) {
    const engine::SceneObject& object = component->Owner();
    members_.push_back({component, {toPivot * (object.Position() - pivot.position), toPivot * object.Rotation()}});
  }
}

void RigidMove::SetPivot(const engine::Pose& pivot) {
  pivot_ = pivot;
  // Poses come from the stored offsets, not from the last pose, so repeated moves do not add up
  // rounding errors. Components destroyed meanwhile are skipped.
  for (const auto& [component, fromPivot] : members_)
    if (component)
      component->SetWorldPose({pivot.position + pivot.rotation * fromPivot.position,
                               engine::Normalized(pivot.rotation * fromPivot.rotation)});
}

std::vector<ComponentInstance*> RigidMove::Components() const {
  std::vector<ComponentInstance*> existing;
  for (const Member& member : members_)
    if (member.component) existing.push_back(member.component);
  return existing;
}

void RigidMove::Translate(ComponentInstance& component, engine::Vec3 offset) {
  component.SetWorldPose({component.Owner().Position() + offset, component.Owner().Rotation()});
}

}  // namespace brindlow
