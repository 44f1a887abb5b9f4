#pragma once

#include <memory>

#include "engine/data/Record.h"
#include "engine/render/Material.h"

namespace brindlow {

// The materials that models are drawn with. A model's own materials are copies of the first two.
struct ModelMaterials {
  RECORD(ModelMaterials);
  std::shared_ptr<engine::Material> OpaqueMaterial;
  std::shared_ptr<engine::Material> TransparentMaterial;  // also for parts that a tool shows transparent
  std::shared_ptr<engine::Material> PointCloudMaterial;

  // Those of the program's assets until the graphics settings give others.
  static const ModelMaterials& Current();
  static void SetCurrent(ModelMaterials materials);
};

}  // namespace brindlow
