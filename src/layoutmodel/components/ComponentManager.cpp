#include "layoutmodel/components/ComponentManager.h"

#include "engine/data/Fields.h"
#include "layoutmodel/components/SceneUpdates.h"
#include "model/tree/AssemblyDictionary.h"

namespace brindlow {

COMPONENT(ComponentManager)

void ComponentManager::Add(engine::SceneObject& meshContainer, std::shared_ptr<CADFile> file, Record record,
                           int instanceId, bool isRepositioned) {
  BaseComponentManager::Add(meshContainer, std::move(file), std::move(record), instanceId, isRepositioned);
  if (GetLayoutData(meshContainer)) SceneUpdates::MeshesAdded(meshContainer);
}

void ComponentManager::AddFixedAssembly(std::shared_ptr<CADFile> file, int instanceId,
                                        engine::SceneObject& meshContainer, bool storeLayout, Record sceneryLayout) {
  BaseComponentManager::AddFixedAssembly(std::move(file), instanceId, meshContainer, storeLayout,
                                         std::move(sceneryLayout));
  SceneUpdates::MeshesAdded(meshContainer);
}

void ComponentManager::Remove(int instanceId, engine::SceneObject& container) {
  if (AssemblyDictionary::Instance) AssemblyDictionary::Instance->RemoveAssembly(instanceId);
  if (HasSceneryInstance(instanceId)) SceneUpdates::MeshesRemoved(container);
  BaseComponentManager::Remove(instanceId, container);
}

}  // namespace brindlow
