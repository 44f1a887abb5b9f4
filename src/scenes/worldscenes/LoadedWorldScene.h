#pragma once

#include <vector>

#include "engine/core/Layers.h"
#include "engine/core/World.h"

namespace engine {
class Light;
}

namespace brindlow {

// The objects that came out of a world scene's package. The scene is the active one while it is shown, so
// it also gathers roots that other features create meanwhile; those are left alone here.
class LoadedWorldScene {
 public:
  static constexpr std::string_view SCENE_SURROUNDS_LAYER_NAME = "SceneGeometry";
  static constexpr std::string_view IGNORE_DIRECTIONAL_LIGHT_LAYER_NAME = "IgnoreDirectionalLight";

  LoadedWorldScene() = default;
  LoadedWorldScene(engine::Scene& scene, std::vector<engine::Ref<engine::SceneObject>> roots)
      : scene_(&scene), roots_(std::move(roots)) {}

  engine::Scene* Scene() const { return scene_; }  // none when nothing is loaded

  template <class T>
  std::vector<T*> FindAll() const {  // on active objects
    std::vector<T*> all;
    for (const engine::SceneObject* root : roots_)
      if (root) std::ranges::copy(root->GetAllBelow<T>(), std::back_inserter(all));
    return all;
  }
  template <class T>
  T* Find() const {
    const std::vector<T*> all = FindAll<T>();
    return all.empty() ? nullptr : all.front();
  }

  void SetActive(bool isActive);
  // Puts all but the teleport objects on the scenery's layer, and limits what the main light shines on.
  void SetWorldSceneLayers(engine::LayerMask layersToLeaveUnchanged);
  void SetTeleportPlaneTiling();
  // At the end of the frame. Other features' roots move to the scene of `home` first, which becomes the active one.
  void Unload(engine::SceneObject& home);

 private:
  engine::Ref<engine::Scene> scene_;
  std::vector<engine::Ref<engine::SceneObject>> roots_;
};

}  // namespace brindlow
