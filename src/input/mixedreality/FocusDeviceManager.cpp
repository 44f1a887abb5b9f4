/*
 * Creates a passthrough object below its owner when mixed reality goes on and destroys it when it
 * goes off.
 */
#include "input/mixedreality/FocusDeviceManager.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/devices/PassthroughBackground.h"

namespace brindlow {

COMPONENT(FocusDeviceManager)

void FocusDeviceManager::SetMixedRealityState(bool isOn) {
  // The reference doubles as the present state, so repeating a call has no effect.
  if (isOn && !passthrough_) {
    passthrough_ = Owner().World().Create("Passthrough underlay", &Owner());
    passthrough_->Add<engine::PassthroughBackground>();
  } else if (!isOn && passthrough_) {
    Owner().World().DestroyNow(passthrough_.Get());
  }
}

}  // namespace brindlow
