#pragma once

#include <memory>

#include "engine/data/Record.h"
#include "engine/render/Material.h"

namespace brindlow {

// The looks that models are drawn with. Materials of a model are copies of the first two.
struct ModelMaterials {
  RECORD(ModelMaterials);
  std::shared_ptr<engine::Material> OpaqueMaterial;
  std::shared_ptr<engine::Material> TransparentMaterial;  // also of parts that are shown see-through
  std::shared_ptr<engine::Material> PointCloudMaterial;

  // Those of the program's assets until the graphics settings give others.
  static const ModelMaterials& Current();
  static void SetCurrent(ModelMaterials materials);
};

}  // namespace brindlow
