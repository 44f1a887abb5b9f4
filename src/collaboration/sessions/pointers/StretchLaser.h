#pragma once

#include "engine/core/SceneObject.h"

namespace brindlow {

// Lays a laser's beam along the forward axis of its parent, and the cursor at its end.
inline void StretchLaser(engine::SceneObject& beam, engine::SceneObject& cursor, float length) {
  constexpr float kBeamWidth = 0.002f;
  beam.SetLocalScale({kBeamWidth, kBeamWidth, length});
  beam.SetLocalPosition({0, 0, length / 2});
  cursor.SetLocalPosition({0, 0, length});
}

}  // namespace brindlow
