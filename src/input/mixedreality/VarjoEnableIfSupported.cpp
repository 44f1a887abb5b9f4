/*
 * Switches off the object it sits on as soon as it wakes, without any check.
 */
#include "input/mixedreality/VarjoEnableIfSupported.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"

namespace brindlow {

COMPONENT(VarjoEnableIfSupported)

void VarjoEnableIfSupported::OnWake() {
  Owner().SetActive(false);
}

}  // namespace brindlow
