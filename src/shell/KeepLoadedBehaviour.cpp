/*
 * Keeps its object across scene loads and, unless told otherwise, destroys it when a scene with
 * the name of its first one is loaded. OnWake stores that name, which the handler subscribed in
 * OnStart compares.
 */
#include "shell/KeepLoadedBehaviour.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/scene/Scenes.h"

namespace brindlow {

COMPONENT(KeepLoadedBehaviour, FIELD(removeOnReload_))

void KeepLoadedBehaviour::Unload() {
  Owner().World().Destroy(&Owner());
}

void KeepLoadedBehaviour::OnWake() {
  creationScene_ = Owner().Scene().Name();
  Owner().World().KeepAcrossLoads(&Owner());
}

void KeepLoadedBehaviour::OnStart() {
  if (removeOnReload_) engine::Scenes::Loaded().Add(this, &KeepLoadedBehaviour::OnSceneLoaded);
}

void KeepLoadedBehaviour::OnSceneLoaded(engine::Scene* scene) {
  if (scene->Name() == creationScene_) Owner().World().DestroyNow(&Owner());
}

}  // namespace brindlow
