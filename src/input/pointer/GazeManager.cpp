/*
 * Links the two rays with the interface system and finds the ray or tooltip that belongs to an
 * event. OnStart gives the interface a callback that asks the matching interactor how far away an
 * obstacle is, and OnDestroy takes it back. Lookups match rays by the interactor's id.
 */
#include "input/pointer/GazeManager.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/ui/UiInput.h"
#include "engine/ui/UserInterface.h"
#include "input/pointer/GazeRayHandler.h"
#include "input/pointer/GazeRayTooltipHandler.h"
#include "shell/ApplicationManager.h"

namespace brindlow {

COMPONENT(GazeManager, FIELD(kelvaneXRRayInteractors_).Required(), FIELD(pointerRay_).Required(),
          FIELD(menuRay_).Required())

void GazeManager::OnWake() {
  Instance = this;
}

void GazeManager::OnStart() {
  camera_ = engine::Camera::Main();
  for (const engine::Ref<KelvaneXRRayInteractor>& interactor : kelvaneXRRayInteractors_)
    interactor->SetMaxRayDistance(kMaxRayDistance);
  engine::UiInput::Get().SetObstacle([this](const engine::PointerRay& ray) { return DistanceToObstacle(ray); });
  // Without a main camera the component turns itself off, but the ray lengths and the obstacle
  // callback are already set.
  if (!camera_) return SetEnabled(false);
  viewportCentre_ = {0.5f, 0.5f, camera_->NearDistance()};
}

void GazeManager::OnDestroy() {
  // The callback holds a pointer to this object, so it must not outlive it.
  if (engine::UserInterface* interface = engine::UserInterface::Existing()) interface->Input().SetObstacle({});
}

float GazeManager::DistanceToObstacle(const engine::PointerRay& ray) const {
  for (const engine::Ref<KelvaneXRRayInteractor>& interactor : kelvaneXRRayInteractors_)
    if (interactor && interactor->RayId() == ray.id) return interactor->DistanceToObstacle(ray.ray);
  // Infinity means that nothing blocks the ray, which is also the answer for an id that no
  // interactor has.
  return std::numeric_limits<float>::infinity();
}

std::vector<GazeRayHandler*> GazeManager::GetActiveRayHandlers() const {
  std::vector<GazeRayHandler*> active;
  for (GazeRayHandler* handler : {PointerRay(), MenuRay()})
    if (handler && handler->IsPointerActive()) active.push_back(handler);
  return active;
}

GazeRayHandler* GazeManager::GetGazeRayForPointerEventData(const engine::PointerEvent& event) const {
  if (event.ray != engine::PointerEvent::kNoRay)
    for (GazeRayHandler* handler : GetActiveRayHandlers())
      if (handler->RayInteractor()->RayId() == event.ray) return handler;
  // Also reached when the event's ray has been switched off since, because the search covers
  // active handlers alone.
  return pointerRay_;
}

GazeRayTooltipHandler* GazeManager::GetCorrectGazeRayTooltipHandler(const IGazeRay* ray) const {
  const ApplicationManager& application = ApplicationManager::Instance();
  if (ray && ray == menuRay_.Get()) return application.MenuTooltip();
  // No ray at all quietly gets the pointer's tooltip; an unknown ray gets it too, but with an
  // error in the log.
  if (ray && ray != pointerRay_.Get())
    engine::Log::Error("Unhandled GazeRayHandler in GazeManager.GetCorrectGazeRayTooltipHandler");
  return application.PointerTooltip();
}

}  // namespace brindlow
