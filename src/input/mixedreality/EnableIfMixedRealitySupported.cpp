#include "input/mixedreality/EnableIfMixedRealitySupported.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "input/mixedreality/MixedRealityManager.h"

namespace brindlow {

COMPONENT(EnableIfMixedRealitySupported)

void EnableIfMixedRealitySupported::OnWake() {
  const MixedRealityManager* manager = MixedRealityManager::Instance;
  Owner().SetActive(manager && manager->MixedRealityPossible());
}

}  // namespace brindlow
