#pragma once

#include <string>

#include "layoutmodel/components/LayoutModelInstance.h"

namespace brindlow {

// On the container of a fixed model that components are placed around. The base model has instance id 0.
class SceneryAssembly : public LayoutModelInstance {
 public:
  // The scenery that the object is, or is a part of; none for a component.
  static SceneryAssembly* Around(const engine::SceneObject& object) {
    return object.GetInParents<SceneryAssembly>(engine::Reach::InactiveToo);
  }

  std::shared_ptr<CADFile> CadFile;
  std::string ModelName;

  void Initialise(std::shared_ptr<CADFile> cadFile, int instanceId, std::string modelName) {
    CadFile = std::move(cadFile);
    instanceId_ = instanceId;
    ModelName = std::move(modelName);
  }
  std::shared_ptr<CADFile> GetCADFile() const override { return CadFile; }
  bool IsScenery() const override { return true; }
};

}  // namespace brindlow
