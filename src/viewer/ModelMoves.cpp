/*
 * Eases the object that holds the model down or up to the floor over several frames, and passes
 * changes of its position on to navigation and the minimap.
 */
#include "viewer/ModelMoves.h"

#include "engine/math/Math.h"
#include "input/locomotion/NavigationManager.h"
#include "layoutmodel/components/SceneUpdates.h"
#include "model/tree/AssemblyManager.h"
#include "shell/SceneObjectExtensions.h"

namespace brindlow {

engine::Task<> DropToFloor(engine::Ref<engine::SceneObject> holder) {
  constexpr float kSmoothSeconds = 0.4f, kNearEnough = 0.002f;
  // Measure the renderers: the stored box of a part with meshes of its own does not include the parts below it.
  const engine::SceneObject* root = AssemblyManager::Instance().Root();
  const engine::Bounds box = root ? VantorHelpers::GetCADModelAABB(root) : engine::Bounds();
  // A target for the holder, not for the model: with the holder at 1.5 and the lowest point at 0.3
  // it is 1.2. An empty box gives the present height, so the loop ends on its first pass.
  const float height = holder->Position().y - (box.IsEmpty() ? 0 : box.min.y);
  float speed = 0;
  while (holder) {
    engine::Vec3 position = holder->Position();
    const bool hasArrived = std::abs(position.y - height) <= kNearEnough;
    position.y =
        hasArrived ? height : engine::SmoothDamp(position.y, height, speed, kSmoothSeconds, engine::Clock::Step());
    holder->SetPosition(position);
    if (hasArrived) break;
    co_await engine::NextFrame();
  }
}

void RefreshNavigationMesh() {
  if (NavigationManager::Instance) NavigationManager::Instance->RefreshMeshes();
}

void RefreshMinimap() {
  SceneUpdates::RenderMinimap();
}

}  // namespace brindlow
