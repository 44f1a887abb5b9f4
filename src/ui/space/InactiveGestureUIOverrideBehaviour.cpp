/*
 * Keeps track of the pointer and menu rays over an area and sets a flag on each of them meanwhile.
 * Entering records the ray; leaving or disabling goes through Leave, which drops it and keeps the
 * flag up if the next area around still holds the ray.
 */
#include "ui/space/InactiveGestureUIOverrideBehaviour.h"

#include "engine/data/Fields.h"
#include "input/pointer/GazeManager.h"
#include "input/pointer/GazeRayHandler.h"

using namespace engine;

namespace brindlow {

COMPONENT(InactiveGestureUIOverrideBehaviour)

namespace {

// Of the two rays whose triggers press; none for others.
GazeRayHandler* PressingRay(const PointerEvent& event) {
  const GazeManager* rays = GazeManager::Instance;
  GazeRayHandler* ray = rays ? rays->GetGazeRayForPointerEventData(event) : nullptr;
  return ray && (ray == rays->PointerRay() || ray == rays->MenuRay()) ? ray : nullptr;
}

}  // namespace

void InactiveGestureUIOverrideBehaviour::OnPointerEnter(const PointerEvent& event) {
  GazeRayHandler* ray = PressingRay(event);
  if (!ray) return;
  rays_.emplace_back(ray);
  ray->SetIsHoveredOverInactiveGestureUIOverride(true);
}

void InactiveGestureUIOverrideBehaviour::OnPointerExit(const PointerEvent& event) {
  if (GazeRayHandler* ray = PressingRay(event)) Leave(*ray);
}

void InactiveGestureUIOverrideBehaviour::OnDisable() {
  while (!rays_.empty()) {
    // Leave erases the ray's entries, which ends the loop; an empty reference has to be popped
    // here instead.
    if (GazeRayHandler* ray = rays_.back())
      Leave(*ray);
    else
      rays_.pop_back();
  }
}

// It may still be over an area around this one.
void InactiveGestureUIOverrideBehaviour::Leave(GazeRayHandler& ray) {
  std::erase_if(rays_, [&](const GazeRayHandler* entered) { return entered == &ray; });
  // The search starts at the parent, so that this area doesn't find itself.
  const auto* around =
      Owner().Parent() ? Owner().Parent()->GetInParents<InactiveGestureUIOverrideBehaviour>() : nullptr;
  const bool isAround =
      around && std::ranges::find(around->rays_, &ray, &Ref<GazeRayHandler>::Get) != around->rays_.end();
  ray.SetIsHoveredOverInactiveGestureUIOverride(isAround);
}

}  // namespace brindlow
