#include "ui/space/GlobalMaterialsManager.h"

#include "engine/data/Fields.h"
#include "engine/render/Material.h"

using namespace engine;

namespace brindlow {

FIELDS(BaseGlobalMaterialsManager, FIELD(ghostCloneMaterial_), FIELD(ghostTrailMat_), FIELD(ghostTrailMat2_))
COMPONENT(GlobalMaterialsManager, BASE(BaseGlobalMaterialsManager), FIELD(HiddenMat), FIELD(PulseCurve))

void BaseGlobalMaterialsManager::OnWake() {
  Instance = this;
  if (!ghostCloneMaterial_) return;
  ghostCloneMaterialInstance_ = Material::Copy(*ghostCloneMaterial_);
  ghostCloneMaterialInstance_->SetName(ghostCloneMaterial_->Name() + "-Instance");
}

}  // namespace brindlow
