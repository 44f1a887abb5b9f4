/*
 * Turns the manager's one bool event into two separate events, so that listeners can be attached
 * to either state.
 */
#include "input/mixedreality/MixedRealityStartUpBehaviour.h"

#include "engine/data/Fields.h"
#include "input/mixedreality/MixedRealityManager.h"

namespace brindlow {

COMPONENT(MixedRealityStartUpBehaviour, FIELD(MixedRealityEnabled), FIELD(MixedRealityDisabled))

void MixedRealityStartUpBehaviour::OnStart() {
  if (MixedRealityManager* manager = MixedRealityManager::Instance)
    manager->MixedRealityModeChanged.Add(this, &MixedRealityStartUpBehaviour::OnMixedRealityModeChanged);
  // Runs even without a manager; IsOn() is then false and MixedRealityDisabled is raised.
  OnMixedRealityModeChanged(MixedRealityManager::IsOn());
}

void MixedRealityStartUpBehaviour::OnMixedRealityModeChanged(bool isOn) {
  (isOn ? MixedRealityEnabled : MixedRealityDisabled)();
}

}  // namespace brindlow
