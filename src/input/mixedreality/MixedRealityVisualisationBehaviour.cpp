/*
 * Follows the manager's mode event, holding a SkyOverride and keeping the environment object
 * inactive for as long as the mode is on.
 */
#include "input/mixedreality/MixedRealityVisualisationBehaviour.h"

#include "engine/data/Fields.h"
#include "input/mixedreality/MixedRealityManager.h"

namespace brindlow {

COMPONENT(MixedRealityVisualisationBehaviour, FIELD(environment_).Required())

void MixedRealityVisualisationBehaviour::OnWake() {
  MixedRealityManager* manager = MixedRealityManager::Instance;
  if (!manager) return;
  manager->MixedRealityModeChanged.Add(this, &MixedRealityVisualisationBehaviour::OnMixedRealityModeChanged);
  // Needed when mixed reality was already on before this object woke, since no event will report
  // that.
  if (manager->IsUsingMixedReality()) OnMixedRealityModeChanged(true);
}

void MixedRealityVisualisationBehaviour::OnMixedRealityModeChanged(bool isOn) {
  if (isOn)
    sky_.emplace();
  else
    sky_.reset();
  if (environment_) environment_->SetActive(!isOn);
}

}  // namespace brindlow
