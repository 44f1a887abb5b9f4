#pragma once

#include "engine/data/Record.h"
#include "layoutmodel/components/BaseComponentManager.h"

namespace brindlow {

// The registry of the layout scene. It also updates the navigation mesh and the product structures.
class ComponentManager : public BaseComponentManager {
  RECORD(ComponentManager);

  void Add(engine::SceneObject& meshContainer, std::shared_ptr<CADFile> file, Record record, int instanceId,
           bool isRepositioned) override;
  void AddFixedAssembly(std::shared_ptr<CADFile> file, int instanceId, engine::SceneObject& meshContainer,
                        bool storeLayout, Record sceneryLayout = nullptr) override;
  void Remove(int instanceId, engine::SceneObject& container) override;

 protected:
  void OnWake() override { Instance = this; }
};

}  // namespace brindlow
