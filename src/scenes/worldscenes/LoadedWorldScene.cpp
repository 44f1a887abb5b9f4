/*
 * Works on the roots recorded when a world scene was loaded: shows or hides them, assigns their
 * layers, tiles the teleport areas and finally unloads the scene. Roots that have since been
 * destroyed are skipped. After Unload the object is back in its empty state and can be reused.
 */
#include "scenes/worldscenes/LoadedWorldScene.h"

#include "engine/core/Log.h"
#include "engine/data/Text.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "scenes/worldscenes/GridSceneryBehaviour.h"
#include "scenes/worldscenes/TeleportBehaviour.h"
#include "shell/SceneObjectExtensions.h"

using namespace engine;

namespace brindlow {

void LoadedWorldScene::SetActive(bool isActive) {
  for (SceneObject* root : roots_)
    if (root) root->SetActive(isActive);
}

void LoadedWorldScene::SetWorldSceneLayers(LayerMask layersToLeaveUnchanged) {
  constexpr int kSceneryLayer = LayerNumber(SCENE_SURROUNDS_LAYER_NAME);
  constexpr int kUnlitLayer = LayerNumber(IGNORE_DIRECTIONAL_LIGHT_LAYER_NAME);
  static_assert(kSceneryLayer >= 0 && kUnlitLayer >= 0);
  // Find looks at active objects only and gives the first light, so this must run while the roots
  // are active, and further lights keep their masks.
  if (Light* light = Find<Light>()) {
    Log::Warning("Found dynamic light with name {}, setting culling mask to everything except IgnoreDynamicLight",
                 light->Owner().Name());
    light->SetLayerMask(~LayerMask::Of(kUnlitLayer).bits);
  }
  // The name test ignores case and looks at roots only; a matching root keeps the layers of its
  // whole subtree.
  for (SceneObject* root : roots_)
    if (root && ToLower(root->Name()).find("teleport") == std::string::npos)
      VantorHelpers::SetLayerRecursively(root, kSceneryLayer, layersToLeaveUnchanged);
}

void LoadedWorldScene::SetTeleportPlaneTiling() {
  const auto hasTeleport = [](const SceneObject* root) { return root && root->Get<TeleportBehaviour>(); };
  const auto root = std::ranges::find_if(roots_, hasTeleport);
  if (root == roots_.end()) return;
  // An area scaled 8 by 4 gets a texture scale of 1 by 0.5, so the pattern keeps its size on areas
  // of different extent.
  for (SceneObject* area : (*root)->Get<TeleportBehaviour>()->TeleportAreas()) {
    auto* renderer = area ? area->Get<MeshRenderer>() : nullptr;
    if (const auto material = renderer ? renderer->PrivateMaterial() : nullptr)
      material->SetMainTextureScale(Vec2(area->LocalScale()) * GridSceneryBehaviour::TeleportAreaTexScaleFactor());
  }
}

void LoadedWorldScene::Unload(SceneObject& home) {
  if (!scene_) return;
  SetActive(false);
  World& world = home.World();
  if (world.ActiveScene() == scene_) world.SetActiveScene(&home.Scene());
  // A copy, because reparenting below changes the scene's own list of roots during the loop.
  const std::vector<SceneObject*> present(scene_->Roots().begin(), scene_->Roots().end());
  for (SceneObject* root : present) {
    if (std::ranges::find(roots_, root, &Ref<SceneObject>::Get) != roots_.end()) continue;
    // Parenting to home carries the root into home's scene; clearing the parent then makes it a
    // root there.
    root->SetParent(&home);
    root->SetParent(nullptr);
  }
  world.Unload(scene_);
  *this = {};
}

}  // namespace brindlow
