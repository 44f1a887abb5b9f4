#pragma once

#include <cstdint>

#include "engine/core/Component.h"

namespace brindlow {

// On a loaded component: keeps its triangles in the totals of TriangleCountManager while it is in use.
class ModelTriangleDefinitionTracker : public engine::Component {
 public:
  void Initialize(int32_t triangleCount, int32_t instancedTriangleCount);
  void ChangeCountIndicatorState(bool inUse);

 protected:
  void OnDestroy() override { ChangeCountIndicatorState(false); }

 private:
  int32_t triangleCount_ = 0;
  int32_t instancedTriangleCount_ = 0;
  bool inUse_ = true;
};

}  // namespace brindlow
