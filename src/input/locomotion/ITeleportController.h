#pragma once

#include <span>

#include "engine/core/SceneObject.h"

namespace brindlow {

// Takes the places that a scene offers for teleporting.
class ITeleportController {
 public:
  using Objects = std::span<const engine::Ref<engine::SceneObject>>;

  virtual ~ITeleportController() = default;
  virtual void SetTeleportAreas(Objects areas) = 0;
  virtual void SetTeleportPoints(Objects points) = 0;
};

}  // namespace brindlow
