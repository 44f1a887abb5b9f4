/*
 * Scales the user's move increment to the world, and rounds positions in the layout root's local
 * frame, so that the grid moves and turns with the layout.
 */
#include "manipulation/MoveSteps.h"

#include <algorithm>

#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/LayoutState.h"
#include "manipulation/SnapToIncrement.h"

namespace brindlow {

float MoveSteps::Current() {
  const BaseComponentManager* layout = BaseComponentManager::Instance;
  return std::max(LayoutState::Instance().MoveIncrement, 0.0f) * (layout ? layout->WorldScale() : 1);
}

engine::Vec3 MoveSteps::OnGrid(engine::Vec3 position, float step) {
  const BaseComponentManager* layout = BaseComponentManager::Instance;
  if (step <= 0 || !layout) return SnapToIncrement(position, step);
  const engine::SceneObject& root = layout->Owner();
  // The step is a world length: at a scale of 0.1, a step of 0.05 is 0.5 in the root's frame.
  return root.ToWorld(SnapToIncrement(root.ToLocal(position), step / layout->WorldScale()));
}

}  // namespace brindlow
