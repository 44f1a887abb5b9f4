/*
 * Asks the device in use to show the real room while the component is enabled, and asks again
 * whenever DeviceChanged reports another device. Disabling ends the subscription and turns
 * passthrough off.
 */
#include "engine/devices/PassthroughBackground.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/devices/Devices.h"

namespace engine {

COMPONENT(PassthroughBackground)

void PassthroughBackground::OnEnable() {
  if (!Devices::Exists()) return;
  Devices::Get().DeviceChanged.Add(this, &PassthroughBackground::TellDevice);
  TellDevice();
}

void PassthroughBackground::OnDisable() {
  if (!Devices::Exists()) return;
  Devices::Get().DeviceChanged.RemoveAll(this);
  Devices::Get().Current().SetPassthrough(false);
}

void PassthroughBackground::TellDevice() {
  XrDevice& device = Devices::Get().Current();
  if (!device.HasPassthrough())
    Log::Info("[Devices] {} has no passthrough: the background is black", device.HeadsetName());
  // Asked even without passthrough: XrDevice's default SetPassthrough does nothing.
  device.SetPassthrough(true);
}

}  // namespace engine
