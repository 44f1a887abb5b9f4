#include "engine/scene/ParentConstraint.h"

#include "engine/data/Fields.h"

namespace engine {

COMPONENT(ParentConstraint, FIELD(source_))

void ParentConstraint::OnWake() {
  restPose_ = {Owner().Position(), Owner().Rotation()};
}

void ParentConstraint::Apply() {
  if (!source_ || !IsEnabled()) return;
  const Vec3 position = source_->Position();
  const Quat rotation = source_->Rotation();
  // Setting a pose marks everything below as moved, which is costly for a whole model.
  if (position == followed_.position && rotation == followed_.rotation && Owner().LocalToWorld() == result_) return;
  Owner().SetPose(position, rotation);
  followed_ = {position, rotation};
  result_ = Owner().LocalToWorld();
}

}  // namespace engine
