/*
 * Keeps a target pose and eases an object towards it. SetTarget only stores the pose; Step or Jump
 * moves the object.
 */
#pragma once

#include "engine/core/Clock.h"
#include "engine/core/SceneObject.h"
#include "engine/math/Math.h"

namespace brindlow {

// Makes a pose that arrives ten times a second look continuous. It moves an object's local pose.
class EasedPose {
 public:
  static constexpr float kSmoothSeconds = 0.1f;

  void SetTarget(engine::Vec3 position, engine::Vec3 angles) {
    position_ = position;
    rotation_ = engine::FromAngles(angles);
  }

  void Jump(engine::SceneObject& object) {
    // Speed left from earlier steps would otherwise carry the object past its new place.
    velocity_ = engine::Vec3(0);
    object.SetLocalPose(position_, rotation_);
  }

  void Step(engine::SceneObject& object) {  // once a frame
    constexpr float kTurnRate = 20;
    const float step = engine::Clock::Step();
    // Turns by a share of what remains: about a third at 60 frames a second.
    object.SetLocalPose(engine::SmoothDamp(object.LocalPosition(), position_, velocity_, kSmoothSeconds, step),
                        engine::Lerp(object.LocalRotation(), rotation_, step * kTurnRate));
  }

  bool HasArrived(const engine::SceneObject& object) const {
    constexpr float kTolerance = 1e-4f, kSameRotation = 0.999999f;
    // The tolerance grows with distance from the origin: 0.005 at 50 units.
    return glm::distance(object.LocalPosition(), position_) <= kTolerance * std::max(1.0f, glm::length(position_)) &&
           std::abs(glm::dot(object.LocalRotation(), rotation_)) > kSameRotation;
  }

 private:
  engine::Vec3 position_{0}, velocity_{0};
  engine::Quat rotation_ = engine::kNoRotation;
};

}  // namespace brindlow
