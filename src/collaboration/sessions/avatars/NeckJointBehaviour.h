#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

// Keeps its object upright, and turns it to its parent's heading with a lag: a torso below a head.
class NeckJointBehaviour : public engine::Component {
  RECORD(NeckJointBehaviour);

 public:
  static constexpr int kOrder = -10;  // runs before its children

 protected:
  void OnLateUpdate() override;

 private:
  float speed_ = 5;
  engine::Quat rotation_ = engine::kNoRotation;  // in the world: the parent has turned the object since the last frame
};

}  // namespace brindlow
