#include "viewer/ModelMoves.h"

#include "engine/math/Math.h"
#include "input/locomotion/NavigationManager.h"

namespace brindlow {

engine::Task<> SettleAtHeight(engine::Ref<engine::SceneObject> object, float height) {
  constexpr float kSmoothSeconds = 0.4f, kNearEnough = 0.002f;
  float speed = 0;
  while (object) {
    engine::Vec3 position = object->Position();
    const bool hasArrived = std::abs(position.y - height) <= kNearEnough;
    position.y =
        hasArrived ? height : engine::SmoothDamp(position.y, height, speed, kSmoothSeconds, engine::Clock::Step());
    object->SetPosition(position);
    if (hasArrived) break;
    co_await engine::NextFrame();
  }
}

void RefreshNavigationMesh() {
  if (NavigationManager::Instance) NavigationManager::Instance->RefreshMeshes();
}

void RefreshMinimap() {
  // TODO(scenes): MinimapManager::UpdateMapRender
}

void ActivateRoomTransition() {
  // TODO(scenes): in transition mode, activate the TransitionManager's quad trees
}

}  // namespace brindlow
