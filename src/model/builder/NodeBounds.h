#pragma once

#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/math/Types.h"

namespace brindlow {

// Where the geometry of a part or of one of its meshes lies. Boxes without geometry are zero.
struct BoundsData {
  engine::Bounds meshBounds;      // in the object's own frame
  engine::Bounds rendererBounds;  // along the world's axes, from the container's place, before the model was centred
  float scale = 1;                // x of the object's world scale
  engine::Vec3 centre{0};         // of rendererBounds, from the object's local position, divided by scale
};

// A placed part of a model with its box.
struct NodeBounds {
  engine::Ref<engine::SceneObject> object;
  BoundsData bounds;
};

}  // namespace brindlow
