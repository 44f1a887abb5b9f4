#pragma once

#include "engine/math/Types.h"

namespace brindlow {

// The companion of a PointerNetworkBehaviour.
class IPointerBehaviour {
 public:
  virtual ~IPointerBehaviour() = default;
  virtual void SetTransform(engine::Vec3 position, engine::Vec3 rotation, float length) = 0;  // Euler angles, degrees
};

}  // namespace brindlow
