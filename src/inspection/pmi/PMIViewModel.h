#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/render/Mesh.h"
#include "inspection/pmi/PMIDefinition.h"

namespace engine {
class Material;
class Template;
}  // namespace engine

namespace brindlow {

// Builds the PMI of one model: an object with a mesh for each dimension, and the links between the elements. The
// objects are children of the model, and remain when this component is destroyed.
class PMIViewModel : public engine::Component {
  RECORD(PMIViewModel);
  using Definitions = std::vector<std::shared_ptr<PMIDefinition>>;

  engine::Callback<> PMIViewModelLoaded;  // the definitions are loaded, but not built yet
  engine::Callback<std::shared_ptr<PMIDefinition>> CurrentPMIDefinitionChanged;

  const std::shared_ptr<PMIDefinition>& CurrentPMIDefinition() const { return pmiDef_; }

  // Builds them over the next frames, all switched off. The first becomes the current one.
  void ShowPMIView(Definitions definitions, engine::SceneObject& modelRoot);

  // No caller yet.
  const Definitions& AllPMIDefinitions() const { return pmiDefinitions_; }
  void SelectedPMIDefinitionChanged(std::shared_ptr<PMIDefinition> definition);

 private:
  struct Build {
    engine::Ref<engine::SceneObject> definitionObject;
    engine::TimeSlice slice{11};
    size_t skipped = 0;
  };
  using DimensionsById = std::unordered_map<int, PMIDimension*>;

  engine::Routine CreatePMIDefinitionStructure();
  engine::Routine GeneratePMIDefinition(PMIDefinition& definition, Build& build);
  engine::Routine GeneratePMIPart(PMIContainer& part, float scale, Build& build);
  engine::Task<DimensionsById> GeneratePMIDimensionsRoutine(PMIContainer& owner, float scale, Build& build);
  void MakeDimensionObject(PMIDimension& dimension, engine::MeshData mesh, float scale, engine::SceneObject& parent);

  std::shared_ptr<engine::Template> pmiDefinition_, pmiDimension_;
  std::shared_ptr<engine::Material> fsolMaterial_;
  Definitions pmiDefinitions_;
  std::shared_ptr<PMIDefinition> pmiDef_;
  engine::Ref<engine::SceneObject> modelRoot_;
};

}  // namespace brindlow
