#pragma once

#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/render/ParticleSystem.h"

namespace brindlow {

// Beams from the eyes of a figure that marks a viewpoint: the particle systems of its direct children. They meet at the
// container two levels above, however that is scaled.
// In no scene yet.
class AvatarEyeBeamBehaviour : public engine::Component {
  RECORD(AvatarEyeBeamBehaviour);

  void StartBeams();
  void StopBeams();
  void RecalculateBeams();

 protected:
  void OnWake() override;
  void OnEnable() override;
  void OnUpdate() override;

 private:
  float ContainerScale() const { return container_ ? container_->WorldScale().x : 1; }
  engine::Routine SetBeams();
  void Aim(engine::ParticleSystem& beam, float length);

  std::vector<engine::Ref<engine::ParticleSystem>> beams_;
  engine::Ref<engine::SceneObject> container_;
  engine::RoutineHandle setting_;
  float previousScale_ = 0;
};

}  // namespace brindlow
