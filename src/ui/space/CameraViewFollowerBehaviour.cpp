/*
 * Moves an object towards a point straight ahead of the main camera, in each update, at a speed
 * that grows with the distance still to go. SetInitialPosition skips the approach and places it
 * there directly.
 */
#include "ui/space/CameraViewFollowerBehaviour.h"

#include "engine/core/Clock.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"

using namespace engine;

namespace brindlow {

COMPONENT(CameraViewFollowerBehaviour, FIELD(transform_), FIELD(distanceFromCamera_), FIELD(minDistance_),
          FIELD(maxDistance_), FIELD(moveSpeedModifier_), METHOD(SetInitialPosition))

Vec3 CameraViewFollowerBehaviour::Target() const {
  // Without a camera the target is the object's own place, so it rests.
  const Camera* camera = Camera::Main();
  return camera ? camera->Owner().Position() + camera->Owner().Forward() * distanceFromCamera_ : Moved().Position();
}

void CameraViewFollowerBehaviour::SetInitialPosition() {
  Moved().SetPosition(Target());
}

void CameraViewFollowerBehaviour::OnUpdate() {
  const Vec3 place = Moved().Position();
  const Vec3 target = Target();
  // With the default values, 2.75 m is halfway between 0.5 and 5, which gives half of 7.5, so 3.75
  // metres a second.
  const float speed = moveSpeedModifier_ * InverseLerp(minDistance_, maxDistance_, glm::distance(place, target));
  if (speed > 0) Moved().SetPosition(MoveTowards(place, target, speed * Clock::Step()));
}

}  // namespace brindlow
