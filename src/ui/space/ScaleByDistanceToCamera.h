#pragma once

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

// Scales its object with the distance to the camera, so that it stays readable from afar.
class ScaleByDistanceToCamera : public engine::Component {
  RECORD(ScaleByDistanceToCamera);

 protected:
  void OnLateUpdate() override;

 private:
  float scaleWhenNear_ = 0.1f;
  float scaleWhenFar_ = 1;
  float nearDistance_ = 1;
  float farDistance_ = 10;
  bool ignoreParentScale_ = true;
};

}  // namespace brindlow
