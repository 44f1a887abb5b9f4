/*
 * Holds one set of model materials for the whole program, which Current reads and SetCurrent
 * overwrites in place.
 */
#include "model/ModelMaterials.h"

#include "engine/data/Fields.h"
#include "engine/scene/Assets.h"

namespace brindlow {

FIELDS(ModelMaterials, FIELD(OpaqueMaterial), FIELD(TransparentMaterial), FIELD(PointCloudMaterial))

namespace {

ModelMaterials& TheCurrent() {
  const auto get = [](const char* name) { return engine::Assets::Get<engine::Material>(name); };
  // Loaded by name at the first call, even if that call is SetCurrent.
  static ModelMaterials current{get("Opaque"), get("SeeThrough"), get("PointCloud")};
  return current;
}

}  // namespace

const ModelMaterials& ModelMaterials::Current() {
  return TheCurrent();
}

void ModelMaterials::SetCurrent(ModelMaterials materials) {
  TheCurrent() = std::move(materials);
}

}  // namespace brindlow
