#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

// Keeps its object's size in the world, however the parent is scaled.
// In no scene yet.
class FixedScaleBehaviour : public engine::Component {
  RECORD(FixedScaleBehaviour);

 protected:
  void OnEnable() override { previousScale_ = 0; }
  void OnUpdate() override;

 private:
  float scale_ = 1;
  float previousScale_ = 0;  // of the parent
};

}  // namespace brindlow
