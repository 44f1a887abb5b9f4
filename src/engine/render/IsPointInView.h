#pragma once

#include "engine/render/Camera.h"

namespace engine {

// Whether the main camera's picture shows the point, in a window of a common shape. False without a camera.
inline bool IsPointInView(Vec3 point) {
  constexpr float kAspect = 16.0f / 9;
  const Camera* camera = Camera::Main();
  if (!camera) return false;
  const Vec3 place = camera->WorldToView(point, kAspect);
  return place.z > 0 && place.x >= 0 && place.x <= 1 && place.y >= 0 && place.y <= 1;
}

}  // namespace engine
