#pragma once

#include "engine/core/SceneObject.h"

namespace brindlow {

// What the manipulation box needs of the object it encloses.
class IManipulatable {
 public:
  virtual ~IManipulatable() = default;

  virtual engine::Vec3 Bounds() const = 0;      // the size of its box
  virtual engine::Quat RotationUp() const = 0;  // the local rotation at which it stands upright
  virtual engine::SceneObject* Transform() const = 0;
  virtual engine::Vec3 WorldCentre() const = 0;
  virtual void ManipulationStart(bool ignoreUndo) = 0;
  virtual void ManipulationEnd() = 0;

  // No caller yet.
  virtual engine::Vec3 OriginalBounds() const = 0;  // when the box was first built
  virtual engine::Vec3 OriginalBoundsCentreOffset() const = 0;
};

}  // namespace brindlow
