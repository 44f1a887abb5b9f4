#include "ui/space/GlobalMaterialsManager.h"

#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "engine/render/Renderable.h"
#include "ui/UiNeighbours.h"

using namespace engine;

namespace brindlow {

FIELDS(BaseGlobalMaterialsManager, FIELD(ghostCloneMaterial_), FIELD(ghostTrailMat_), FIELD(ghostTrailMat2_))
COMPONENT(GlobalMaterialsManager, BASE(BaseGlobalMaterialsManager), FIELD(HiddenMat), FIELD(PulseCurve))
COMPONENT(LODGroupsHandler)

void BaseGlobalMaterialsManager::OnWake() {
  Instance = this;
  ghostCloneMaterialInstance_ = Material::Copy(*ghostCloneMaterial_);
  ghostCloneMaterialInstance_->SetName(ghostCloneMaterial_->Name() + "-Instance");
}

void LODGroupsHandler::OnWake() {
  if (IGraphicsSettings* settings = IGraphicsSettings::Instance)
    settings->OnSmallMeshScreenPercentageChanged.Add(this, &LODGroupsHandler::Apply);
}

void LODGroupsHandler::SetLODGroups(std::vector<Ref<Renderable>> lodGroups) {
  lodGroups_ = std::move(lodGroups);
  Apply();
}

void LODGroupsHandler::Apply() {
  const IGraphicsSettings* settings = IGraphicsSettings::Instance;
  if (!settings) return;
  for (Renderable* group : lodGroups_)
    if (group) group->SetMinimumScreenSize(settings->CurrentInUseSmallMeshScreenPercentage());
}

}  // namespace brindlow
