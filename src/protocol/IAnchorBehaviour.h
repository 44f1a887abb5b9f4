#pragma once

#include "engine/math/Types.h"

namespace brindlow {

// The companion of the AnchorNetworkBehaviour. The application has none.
class IAnchorBehaviour {
 public:
  virtual ~IAnchorBehaviour() = default;
  virtual void SetClientSharedFloorLevel(float height) = 0;
  virtual void SetClientSharedWorldOrigin(engine::Vec3 position, engine::Vec3 rotation) = 0;
};

}  // namespace brindlow
