/*
 * Compares the bearing of the camera with the parent's yaw and sets a local yaw of 0, 90, 180 or
 * 270, so the object goes along with its parent and is turned only when the user comes into
 * another quarter.
 */
#include "ui/space/BoxLookBehaviour.h"

#include "engine/core/Clock.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"

using namespace engine;

namespace brindlow {

COMPONENT(BoxLookBehaviour)

namespace {

constexpr double kCheckSeconds = 0.5;

// A bearing of -100 gives 270; exactly 45 or 135 still gives 90.
float YawFor(float bearing) {
  if (std::abs(bearing) > 135) return 180;
  if (std::abs(bearing) < 45) return 0;
  return bearing > 0 ? 90 : 270;
}

}  // namespace

void BoxLookBehaviour::OnUpdate() {
  const Camera* camera = Camera::Main();
  if (!camera || Clock::Now() < checkTime_) return;
  checkTime_ = Clock::Now() + kCheckSeconds;
  const Vec3 toCamera = camera->Owner().Position() - Owner().Position();
  const float parentYaw = Owner().Parent() ? Owner().Parent()->Angles().y : 0;
  const float yaw = YawFor(AngleFromTo(parentYaw, glm::degrees(std::atan2(toCamera.x, toCamera.z))));
  if (std::exchange(yaw_, yaw) != yaw) Owner().SetLocalAngles({0, yaw, 0});
}

}  // namespace brindlow
