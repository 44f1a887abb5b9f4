/*
 * Extends the base behaviour of a mixed-reality scene: a change of mode is passed to the scene's
 * view model and grid before the base handles it. Planes are made available for as long as this
 * component lives, from OnWake to OnDestroy.
 */
#include "scenes/mixedreality/MixedRealityModelSceneBehaviour.h"

#include "engine/data/Fields.h"
#include "input/mixedreality/MetaDeviceManager.h"
#include "scenes/worldscenes/GridSceneryBehaviour.h"
#include "scenes/worldscenes/WorldSceneViewModel.h"

namespace brindlow {

COMPONENT(MixedRealityModelSceneBehaviour, BASE(MixedRealitySceneBehaviour), FIELD(gridSceneryBehaviour_).Required(),
          FIELD(worldSceneViewModel_).Required())

void MixedRealityModelSceneBehaviour::OnMixedRealityModeChanged(bool isOn) {
  if (worldSceneViewModel_) worldSceneViewModel_->OnMixedRealityModeChanged(isOn);
  if (gridSceneryBehaviour_) gridSceneryBehaviour_->OnMixedRealityModeChanged(isOn);
  MixedRealitySceneBehaviour::OnMixedRealityModeChanged(isOn);
}

void MixedRealityModelSceneBehaviour::OnWake() {
  MixedRealitySceneBehaviour::OnWake();
  // Without a MetaDeviceManager there is nothing to switch, and the scene works on with the base
  // behaviour alone.
  if (MetaDeviceManager* backEnd = MetaDeviceManager::Instance) backEnd->SetARPlaneAvailability(true);
}

void MixedRealityModelSceneBehaviour::OnDestroy() {
  MixedRealitySceneBehaviour::OnDestroy();
  if (MetaDeviceManager* backEnd = MetaDeviceManager::Instance) backEnd->SetARPlaneAvailability(false);
}

}  // namespace brindlow
