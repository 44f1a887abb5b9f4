/*
 * Passes layout changes on to the navigation and minimap managers, and does nothing where a
 * manager is absent. The mesh functions do not call RenderMinimap; a caller that wants the map
 * redrawn calls it as well.
 */
#include "layoutmodel/components/SceneUpdates.h"

#include "input/locomotion/NavigationManager.h"
#include "layoutmodel/components/SceneryAssembly.h"
#include "scenes/minimap/MinimapManager.h"

namespace brindlow::SceneUpdates {

void MeshesAdded(engine::SceneObject& model) {
  if (NavigationManager::Instance) NavigationManager::Instance->AddMeshes(&model);
}

void MeshesRemoved(engine::SceneObject& model) {
  if (NavigationManager::Instance) NavigationManager::Instance->RemoveMeshes(&model, true);
}

void MeshesMoved(engine::SceneObject& moved) {
  if (!NavigationManager::Instance) return;
  // For a part of a scenery, the whole scenery goes along as the first argument; a component
  // stands for itself.
  const SceneryAssembly* scenery = SceneryAssembly::Around(moved);
  NavigationManager::Instance->ModifyMeshes(scenery ? &scenery->Owner() : &moved, &moved);
}

void RenderMinimap() {
  if (MinimapManager::Instance) MinimapManager::Instance->UpdateMapRender();
}

}  // namespace brindlow::SceneUpdates
