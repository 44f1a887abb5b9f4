/*
 * Answers questions about a loaded file's models and materials by name. The manager takes over the
 * finished tables and keeps lists of names that are views into their entries, so tables and lists
 * must live and be cleared together. A material's features come from its property bits, and for
 * opacity and emission also from its embedded maps.
 */
#include "model/file/ObjectDetails.h"

#include "model/file/ModelFormat.h"

namespace brindlow {
namespace {

template <class T>
std::vector<std::string_view> Names(const NamedTable<T>& table) {
  // The views point into the table's own strings. They stay good because entries never move, until
  // the table is cleared.
  std::vector<std::string_view> names;
  names.reserve(table.Size());
  for (auto& entry : table) names.push_back(entry.name);
  return names;
}

template <class T>
const T& Get(const NamedTable<T>& table, std::string_view name, const char* kind) {
  if (const T* found = table.Find(name)) return *found;
  throw std::out_of_range(fmt::format("The model file has no {} '{}'", kind, name));
}

}  // namespace

// The bit alone is enough, even when the stored opacity is 1.
bool MaterialDefinition::HasAlpha() const {
  return properties & format::MaterialProps::HasAlpha || HasMapFileType(format::kAlphaMap);
}

bool MaterialDefinition::HasEmissive() const {
  return properties & format::MaterialProps::HasEmission || HasMapFileType(format::kEmissionMap);
}

bool MaterialDefinition::HasAmbient() const {
  return properties & format::MaterialProps::HasAmbient;
}
bool MaterialDefinition::HasSpecular() const {
  return properties & format::MaterialProps::HasSpecular;
}
bool MaterialDefinition::HasShininess() const {
  return properties & format::MaterialProps::HasShininess;
}

const MaterialDefinition::MapFile* MaterialDefinition::FindMapFile(std::string_view type) const {
  // Types are compared exactly, including case. The pointer returned is good only while mapFiles
  // is unchanged.
  auto found = std::find_if(mapFiles.begin(), mapFiles.end(), [&](const MapFile& map) { return map.type == type; });
  return found == mapFiles.end() ? nullptr : &*found;
}

// Members are initialised in the order of their declaration, so the names are taken from the
// tables after these have moved in. The parameters are empty by then.
ObjectDetailManager::ObjectDetailManager(NamedTable<ModelData> models, NamedTable<MaterialDefinition> materials,
                                         bool isDoubleSided)
    : models_(std::move(models)),
      materials_(std::move(materials)),
      modelNames_(Names(models_)),
      materialNames_(Names(materials_)),
      isDoubleSided_(isDoubleSided) {
  for (auto& model : models_) totalMeshes_ += static_cast<int>(model.value.objects.size());
}

const ModelData& ObjectDetailManager::GetModel(std::string_view name) const {
  return Get(models_, name, "model");
}

const MaterialDefinition& ObjectDetailManager::GetMaterialDefinition(std::string_view name) const {
  return Get(materials_, name, "material");
}

// The lists of names go first, as they point into the tables. References from GetModel and
// GetMaterialDefinition end here too.
void ObjectDetailManager::Clear() {
  modelNames_.clear();
  materialNames_.clear();
  models_.Clear();
  materials_.Clear();
  totalMeshes_ = 0;
}

}  // namespace brindlow
