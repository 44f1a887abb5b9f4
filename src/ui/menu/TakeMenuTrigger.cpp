#include "ui/menu/TakeMenuTrigger.h"

#include "engine/ui/UiInput.h"
#include "input/pointer/GazeRayHandler.h"

namespace brindlow {

namespace {

bool IsOnTitleBar(const GazeRayHandler& ray) {
  return ray.IsPointerActive() && ray.IsHit() && ray.Hit().object->Tag() == GazeRayHandler::kTitleBarTag;
}

}  // namespace

bool TakeMenuTrigger(const engine::SceneObject& menu) {
  const GazeRayHandler* ray = GazeManager::Instance ? GazeManager::Instance->MenuRay() : nullptr;
  if (!ray) return true;
  const int id = ray->RayInteractor()->RayId();
  engine::UiInput& input = engine::UiInput::Get();
  const engine::SceneObject* target = input.Hit(id).object;
  const bool isOnMenu = target && target->IsSelfOrBelow(&menu);
  if (!isOnMenu && (input.CanPress(id) || IsOnTitleBar(*ray))) return false;
  input.IgnorePress(id);
  return true;
}

}  // namespace brindlow
