/*
 * Turns the configured figure definitions into CADFile records, either all of them or one found by
 * name. Both lookups build the record in the same static function, so a listed figure and one
 * found by name carry the same fields. Nothing is cached here, so a caller that changes its record
 * leaves later ones alone.
 */
#include "layoutmodel/library/PoseableModelManager.h"

#include "engine/data/Fields.h"
#include "engine/render/Texture.h"

namespace brindlow {

FIELDS(PoseableModelDefinition, FIELD(Name), FIELD(PosedModel), FIELD(Thumbnail))
COMPONENT(PoseableModelManager, FIELD(PoseableModelDefinitions))

std::optional<CADFiles> PoseableModelManager::GetPoseableModels() const {
  if (PoseableModelDefinitions.empty()) return std::nullopt;
  CADFiles files;
  for (const PoseableModelDefinition& definition : PoseableModelDefinitions)
    files.push_back(GetPoseableCADFileFromDefinition(definition));
  return files;
}

std::shared_ptr<CADFile> PoseableModelManager::GetPoseableModelByName(std::string_view name) const {
  // The comparison is exact, case included, and the first of several definitions with one name
  // wins.
  for (const PoseableModelDefinition& definition : PoseableModelDefinitions)
    if (definition.Name == name) return GetPoseableCADFileFromDefinition(definition);
  return nullptr;
}

std::shared_ptr<CADFile> PoseableModelManager::GetPoseableCADFileFromDefinition(
    const PoseableModelDefinition& definition) {
  auto file = std::make_shared<CADFile>();
  file->Name = definition.Name;
  file->IsPosedModel = true;
  file->PosedModelObject = definition.PosedModel;
  file->SetImageSprite(definition.Thumbnail);
  return file;
}

}  // namespace brindlow
