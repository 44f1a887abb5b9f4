#include "model/LODGroupsHandler.h"

#include "engine/core/Event.h"
#include "engine/data/Fields.h"
#include "engine/render/Renderable.h"

namespace brindlow {

COMPONENT(LODGroupsHandler, FIELD(lodGroups_))  // a field, so that a copy of the model follows the setting too

namespace {
std::optional<float> smallMeshShare;  // none until the settings are read: the engine's own limit applies
engine::Event<> smallMeshShareChanged;
}  // namespace

void LODGroupsHandler::SetSmallMeshScreenPercentage(float share) {
  if (std::exchange(smallMeshShare, share) != share) smallMeshShareChanged();
}

void LODGroupsHandler::OnWake() {
  smallMeshShareChanged.Add(this, &LODGroupsHandler::Apply);
}

void LODGroupsHandler::SetLODGroups(std::vector<engine::Ref<engine::Renderable>> lodGroups) {
  lodGroups_ = std::move(lodGroups);
  Apply();
}

void LODGroupsHandler::Apply() {
  if (!smallMeshShare) return;
  for (engine::Renderable* group : lodGroups_)
    if (group) group->SetMinimumScreenSize(*smallMeshShare);
}

}  // namespace brindlow
