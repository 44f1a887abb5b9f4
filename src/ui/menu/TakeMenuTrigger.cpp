#include "ui/menu/TakeMenuTrigger.h"

#include "engine/ui/UiInput.h"
#include "input/pointer/GazeRayHandler.h"
#include "ui/space/DraggableAnnotationHandler.h"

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
  // What a label deletes is gone for good, and the ray of the hand with the menu rests on it by chance.
  const bool isOnLabel = target && target->GetInParents<DraggableAnnotationHandler>();
  if (!isOnMenu && !isOnLabel && (input.CanPress(id) || IsOnTitleBar(*ray))) return false;
  input.IgnorePress(id);
  return true;
}

}  // namespace brindlow
