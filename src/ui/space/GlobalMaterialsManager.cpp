/*
 * Offers shared ghost materials through a static Instance, with a copy for clones that leaves the
 * configured material untouched.
 */
#include "ui/space/GlobalMaterialsManager.h"

#include "engine/data/Fields.h"
#include "engine/render/Material.h"

using namespace engine;

namespace brindlow {

COMPONENT(GlobalMaterialsManager, FIELD(ghostCloneMaterial_), FIELD(ghostTrailMat_), FIELD(ghostTrailMat2_),
          FIELD(HiddenMat), FIELD(PulseCurve))

void GlobalMaterialsManager::OnWake() {
  Instance = this;
  // Without a configured material, GhostCloneMat stays null.
  if (!ghostCloneMaterial_) return;
  ghostCloneMaterialInstance_ = Material::Copy(*ghostCloneMaterial_);
  ghostCloneMaterialInstance_->SetName(ghostCloneMaterial_->Name() + "-Instance");
}

}  // namespace brindlow
