#pragma once

#include <memory>

#include "layoutmodel/constraints/TransformConstraints.h"

namespace brindlow {

// An object whose moves and turns can be locked and limited.
class IConstrainable {
 public:
  virtual ~IConstrainable() = default;
  virtual const std::shared_ptr<TransformConstraints>& Constraints() const = 0;  // never none
  virtual engine::SceneObject* Transform() const = 0;
};

}  // namespace brindlow
