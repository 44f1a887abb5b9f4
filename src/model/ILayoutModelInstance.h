#pragma once

#include <optional>

#include "engine/math/Types.h"

namespace brindlow {

// On the top object of a model that a layout placed.
class ILayoutModelInstance {
 public:
  virtual ~ILayoutModelInstance() = default;
  virtual std::optional<float> ModelUnitScale() const { return std::nullopt; }  // none without a model file
  virtual int InstanceId() const = 0;
  virtual bool IsScenery() const = 0;  // the layout's fixed surroundings rather than a component
  virtual engine::Bounds BoundingBoxMeshBounds() const { return {}; }  // of its box, in the world; empty without one
};

}  // namespace brindlow
