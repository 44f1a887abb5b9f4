#pragma once

#include "engine/math/Math.h"

namespace brindlow {

// The rotation about an axis through `centre` that carries a dragged point from `from` to `to`.
inline engine::Quat TurnOfDrag(engine::Vec3 from, engine::Vec3 to, engine::Vec3 centre, engine::Vec3 axis) {
  const engine::Vec3 before = engine::Normalized(engine::ProjectOnPlane(from - centre, axis));
  const engine::Vec3 after = engine::Normalized(engine::ProjectOnPlane(to - centre, axis));
  // atan2 is exact for the small angles of a slow drag, unlike acos.
  const float radians = std::atan2(glm::dot(glm::cross(before, after), axis), glm::dot(before, after));
  return engine::AngleAxis(glm::degrees(radians), axis);
}

// The same about the axis that gives the smallest rotation.
inline engine::Quat TurnOfDrag(engine::Vec3 from, engine::Vec3 to, engine::Vec3 centre) {
  const engine::Vec3 axis = glm::cross(engine::Normalized(from - centre), engine::Normalized(to - centre));
  const float length = glm::length(axis);
  return length < 1e-7f ? engine::kNoRotation : TurnOfDrag(from, to, centre, axis / length);
}

}  // namespace brindlow
