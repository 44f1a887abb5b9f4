/*
 * Counts each change of use once: a call that repeats the current state returns before the shared
 * totals are touched.
 */
#include "model/ModelTriangleDefinitionTracker.h"

#include <utility>

#include "model/TriangleCountManager.h"

namespace brindlow {

void ModelTriangleDefinitionTracker::Initialize(int32_t triangleCount, int32_t instancedTriangleCount) {
  // Takes the old counts out before they are overwritten; on a new component, which starts in use,
  // these are zeros.
  ChangeCountIndicatorState(false);
  triangleCount_ = triangleCount;
  instancedTriangleCount_ = instancedTriangleCount;
  ChangeCountIndicatorState(true);
}

void ModelTriangleDefinitionTracker::ChangeCountIndicatorState(bool inUse) {
  if (std::exchange(inUse_, inUse) == inUse) return;
  if (inUse)
    TriangleCountManager::Instance().AddTriangleValues(triangleCount_, instancedTriangleCount_);
  else
    TriangleCountManager::Instance().RemoveTriangleValues(triangleCount_, instancedTriangleCount_);
}

}  // namespace brindlow
