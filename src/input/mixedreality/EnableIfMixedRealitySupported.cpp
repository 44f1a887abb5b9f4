/*
 * Sets its object's active state from the MixedRealityManager's answer, once on waking and again
 * at each device change.
 */
#include "input/mixedreality/EnableIfMixedRealitySupported.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/devices/Devices.h"
#include "input/mixedreality/MixedRealityManager.h"

namespace brindlow {

COMPONENT(EnableIfMixedRealitySupported)

void EnableIfMixedRealitySupported::OnWake() {
  if (engine::Devices::Exists())
    engine::Devices::Get().DeviceChanged.Add(this, &EnableIfMixedRealitySupported::ShowIfPossible);
  ShowIfPossible();
}

void EnableIfMixedRealitySupported::ShowIfPossible() {
  const MixedRealityManager* manager = MixedRealityManager::Instance;
  // Without a manager the object is hidden, as it is when mixed reality is impossible.
  Owner().SetActive(manager && manager->MixedRealityPossible());
}

}  // namespace brindlow
