/*
 * Keeps the mixed-reality on/off state and sends each real change to the back-end chosen by the
 * device type, then to the controller hands, and last to the listeners of MixedRealityModeChanged.
 * Requests to switch on are dropped while the device can't show the room. OnUpdate polls the same
 * condition and switches off through the same path, so listeners need not watch the device
 * themselves.
 */
#include "input/mixedreality/MixedRealityManager.h"

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/devices/Devices.h"
#include "input/controllers/KelvaneControllerManager.h"
#include "input/mixedreality/FocusDeviceManager.h"
#include "input/mixedreality/MetaDeviceManager.h"
#include "input/mixedreality/VarjoManager.h"

namespace brindlow {

COMPONENT(MixedRealityManager, FIELD(varjoManager_), FIELD(metaDeviceManager_).Required(), FIELD(focusDeviceManager_))

void MixedRealityManager::OnWake() {
  if (Instance) {
    engine::Log::Error("Duplicate MixedRealityManager");
    return Owner().World().Destroy(this);
  }
  Instance = this;
  deviceType_ = MixedRealityDevice::Meta;  // speaks plain OpenXR, which serves every headset
}

bool MixedRealityManager::MixedRealityPossible() const {
  // Without a device registry only the device type decides, so the answer is then true for Meta.
  return deviceType_ != MixedRealityDevice::None &&
         (!engine::Devices::Exists() || engine::Devices::Get().Current().HasPassthrough());
}

void MixedRealityManager::OnUpdate() {
  if (isUsingMixedReality_ && !MixedRealityPossible()) SetMixedRealityState(false);
}

void MixedRealityManager::SetMixedRealityState(bool state) {
  if (state && !MixedRealityPossible()) return;
  // Stores the state before anything reacts, so a listener that asks IsOn() already gets the new
  // value. A repeated request, such as on while on, ends here and raises no event.
  if (std::exchange(isUsingMixedReality_, state) == state) return;
  SwitchBackEnd(state);
  if (KelvaneControllerManager* controllers = KelvaneControllerManager::Instance)
    controllers->SetBothHandVisibilityState(!state);
  MixedRealityModeChanged(state);
}

void MixedRealityManager::SwitchBackEnd(bool state) {
  switch (deviceType_) {
    case MixedRealityDevice::Focus:
      return focusDeviceManager_->SetMixedRealityState(state);
    case MixedRealityDevice::Meta:
      return metaDeviceManager_->SetMixedRealityState(state);
    case MixedRealityDevice::Varjo:
      return varjoManager_->SetMixedRealityState(state);
    case MixedRealityDevice::None:
      return;
  }
}

}  // namespace brindlow
