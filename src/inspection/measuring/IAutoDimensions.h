#pragma once

#include "engine/core/SceneObject.h"

namespace brindlow {

// The six rulers that show the distances of an aligned model from its neighbours.
class IAutoDimensions {
 public:
  virtual ~IAutoDimensions() = default;

  // Both ignore an invalid index, since it may come from another user.
  virtual void UpdateRayPositions(int rayIndex, engine::Vec3 start, engine::Vec3 end,
                                  engine::SceneObject* alignmentSurface) = 0;
  virtual void DisableRuler(int rayIndex) = 0;
};

}  // namespace brindlow
