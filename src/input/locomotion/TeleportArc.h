#pragma once

#include <span>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

// The curve of the teleport ray: the trajectory of an object thrown in the pointer's direction.
class TeleportArc : public engine::Component {
  RECORD(TeleportArc);

 public:
  // For the pointer's present pose, in the world. Valid until the next call.
  std::span<const engine::Vec3> SamplePoints();

 private:
  engine::Ref<engine::SceneObject> origin_;
  float velocity_ = 12;        // metres a second
  float acceleration_ = 9.8f;  // downwards
  float drop_ = 30;            // metres below the pointer at which the curve ends
  int sampleCount_ = 48;
  std::vector<engine::Vec3> points_;
};

}  // namespace brindlow
