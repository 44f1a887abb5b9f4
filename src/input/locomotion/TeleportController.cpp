/*
 * Passes teleport mode on to two kinds of target: the walkable area of the NavigationManager and
 * the area objects handed over by scenes. Waking subscribes to the mode's changes, and
 * OnTeleportModeChange applies a state to both kinds. Areas can arrive at any time, so adding some
 * applies the present mode again.
 */
#include "input/locomotion/TeleportController.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/render/MeshRenderer.h"
#include "input/locomotion/NavigationBehaviour.h"
#include "input/locomotion/NavigationManager.h"
#include "input/locomotion/TeleportationArea.h"
#include "input/player/VQManager.h"

namespace brindlow {

COMPONENT(TeleportController, FIELD(teleportAreaMaterial_).Required())

void TeleportController::OnWake() {
  Instance = this;
  if (VQManager::Instance && VQManager::Instance->CurrentVRSDK() != VRSDK::OpenXR)
    return engine::Log::Error("Teleport Controller running when not using OpenXR as VR SDK, returning");
  if (NavigationBehaviour* navigation = NavigationBehaviour::Instance)
    navigation->TeleportModeChange.Add(this, &TeleportController::OnTeleportModeChange);
  OnTeleportModeChange(NavigationBehaviour::IsTeleportModeOn());
}

void TeleportController::OnDestroy() {
  OnTeleportModeChange(false);
}

void TeleportController::SetTeleportAreas(Objects areas) {
  for (engine::SceneObject* area : areas) {
    if (!area) continue;
    teleportObjects_.push_back(area);
    if (auto* renderer = area->Get<engine::MeshRenderer>()) renderer->SetSharedMaterial(teleportAreaMaterial_);
    area->GetOrAdd<TeleportationArea>();
  }
  // Brings the new areas in line with the present mode; without this they would keep their own
  // state until the next change.
  OnTeleportModeChange(NavigationBehaviour::IsTeleportModeOn());
}

void TeleportController::SetTeleportPoints(Objects points) {
  for (engine::SceneObject* point : points)
    if (point) point->SetActive(false);
}

void TeleportController::OnTeleportModeChange(bool isActive) {
  if (NavigationManager* walkableArea = NavigationManager::Instance) walkableArea->UpdateNavigation(isActive);
  // Loops over a copy, so that code run by an activation can add or clear areas without
  // invalidating the iteration.
  for (engine::SceneObject* area : std::vector(teleportObjects_))
    if (area) area->SetActive(isActive);
}

}  // namespace brindlow
