#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"
#include "engine/physics/BoxCollider.h"

namespace brindlow {

// In a world scene: where the user may move.
class AbstractBounds : public engine::Component {
 public:
  virtual engine::Bounds GetBounds() const = 0;  // in the world
};

// The box collider on its object is the space to move in. The viewer switches that collider off.
class NavigationSettings : public AbstractBounds {
  RECORD(NavigationSettings);

 public:
  using Requires = engine::Companions<engine::BoxCollider>;
  engine::Bounds GetBounds() const override;
};

}  // namespace brindlow
