#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

// Keeps an object loosely in front of the user: the farther it is left behind, the faster it follows.
class CameraViewFollowerBehaviour : public engine::Component {
  RECORD(CameraViewFollowerBehaviour);

 public:
  void SetInitialPosition();  // straight ahead, at once

 protected:
  void OnUpdate() override;

 private:
  engine::SceneObject& Moved() const { return transform_ ? *transform_ : Owner(); }
  engine::Vec3 Target() const;

  engine::Ref<engine::SceneObject> transform_;  // its own object unless given
  float distanceFromCamera_ = 1.5f;             // metres
  float minDistance_ = 0.5f;                    // from its place, within which it rests
  float maxDistance_ = 5;                       // from which it has its full speed
  float moveSpeedModifier_ = 7.5f;              // that speed, in metres a second
};

}  // namespace brindlow
