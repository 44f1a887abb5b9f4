#include "ui/space/InactiveGestureUIOverrideBehaviour.h"

#include "engine/data/Fields.h"
#include "input/pointer/GazeManager.h"
#include "input/pointer/GazeRayHandler.h"

using namespace engine;

namespace brindlow {

COMPONENT(InactiveGestureUIOverrideBehaviour)

namespace {

void MarkRay(const PointerEvent& event, bool isHovered) {
  const GazeManager* rays = GazeManager::Instance;
  GazeRayHandler* ray = rays ? rays->GetGazeRayForPointerEventData(event) : nullptr;
  if (ray && (ray == rays->PointerRay() || ray == rays->MenuRay()))
    ray->SetIsHoveredOverInactiveGestureUIOverride(isHovered);
}

}  // namespace

void InactiveGestureUIOverrideBehaviour::OnPointerEnter(const PointerEvent& event) {
  MarkRay(event, true);
}

void InactiveGestureUIOverrideBehaviour::OnPointerExit(const PointerEvent& event) {
  MarkRay(event, false);
}

void InactiveGestureUIOverrideBehaviour::OnDisable() {
  const GazeManager* rays = GazeManager::Instance;
  if (!rays) return;
  for (GazeRayHandler* ray : {rays->PointerRay(), rays->MenuRay()})
    if (ray) ray->SetIsHoveredOverInactiveGestureUIOverride(false);
}

}  // namespace brindlow
