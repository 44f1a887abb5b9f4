#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "web/records/CADFile.h"

namespace brindlow {

struct PoseableModelDefinition {
  RECORD(PoseableModelDefinition);
  std::string Name;                             // by which layouts refer to it
  engine::Ref<engine::SceneObject> PosedModel;  // switched off; each placed figure is a copy of it
  std::shared_ptr<engine::Texture> Thumbnail;
};

// The built-in figures whose pose can be chosen, handed out as model records.
class PoseableModelManager : public engine::Component {
  RECORD(PoseableModelManager);
  static inline engine::Ref<PoseableModelManager> Instance;

  std::vector<PoseableModelDefinition> PoseableModelDefinitions;

  // Each call makes new records; those of one name are equal.
  std::optional<CADFiles> GetPoseableModels() const;  // none without definitions
  std::shared_ptr<CADFile> GetPoseableModelByName(std::string_view name) const;
  static std::shared_ptr<CADFile> GetPoseableCADFileFromDefinition(const PoseableModelDefinition& definition);

 protected:
  void OnWake() override { Instance = this; }
};

}  // namespace brindlow
