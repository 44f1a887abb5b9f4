/*
 * Finds out at wake-up which headset family is in use and tells the DeviceManager. The headset's
 * reported name is tried first and command-line options second, so an option overrides the
 * detection. It also registers itself as the player rig and picks the player object according to
 * the SDK.
 */
#include "input/player/VQManager.h"

#include "engine/app/Application.h"
#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/devices/Devices.h"
#include "input/player/DeviceManager.h"

namespace brindlow {

COMPONENT(VQManager, FIELD(currentVRSDK_), FIELD(xrOrigin_).Required(), FIELD(deviceManager_).Required())

namespace {

struct NamePart {
  std::string_view text;
  DevicePlatform platform;
};

// The last match wins: the name of a Focus 3 also contains "Vive".
constexpr NamePart kHeadsets[] = {
    {"Oculus", DevicePlatform::Oculus},    {"Vive", DevicePlatform::Vive},
    {"Index", DevicePlatform::Index},      {"Windows", DevicePlatform::WindowsMR},
    {"Lenovo", DevicePlatform::WindowsMR}, {"Focus3", DevicePlatform::HTCFocus3},
};
// Compared with the whole option value, upper and lower case included, not searched for inside it
// as the headset names are.
constexpr NamePart kOverrides[] = {
    {"Oculus", DevicePlatform::Oculus},     {"Index", DevicePlatform::Index},  {"Vive", DevicePlatform::Vive},
    {"Windows", DevicePlatform::WindowsMR}, {"Quest", DevicePlatform::Oculus},
};

}  // namespace

void VQManager::OnWake() {
  Instance = this;
  IPlayerRig::Instance = this;
  const std::string headset = engine::Devices::Exists() ? engine::Devices::Get().Current().HeadsetName() : "";
  engine::Log::Info("Device recognized as: {}", headset);
  DetectByName(headset);
  if (engine::Application::Exists()) ReadOverrides(engine::Application::Get().Options().arguments);
  // Must follow ReadOverrides, which can change the SDK.
  if (currentVRSDK_ != VRSDK::SteamVR) currentVRPlayer_ = xrOrigin_;
}

void VQManager::DetectByName(std::string_view headset) {
  // The loop doesn't stop at a match. A name with both "Vive" and "Focus3" sets Vive first and
  // then HTCFocus3, so listeners may hear of two changes.
  for (const NamePart& part : kHeadsets)
    if (headset.find(part.text) != headset.npos) deviceManager_->SetDevicePlatform(part.platform);
}

// An option at the end, without a value, is ignored.
void VQManager::ReadOverrides(const std::vector<std::string>& arguments) {
  // Stops one short of the end so that arguments[i + 1] exists. If the option is repeated, the
  // last recognised value wins.
  for (size_t i = 0; i + 1 < arguments.size(); ++i) {
    if (arguments[i] != DeviceOverride) continue;
    const std::string& value = arguments[i + 1];
    for (const NamePart& part : kOverrides)
      if (value == part.text) deviceManager_->SetDevicePlatform(part.platform);
    // "Oculus" gives the same platform as "Quest", but only "Quest" also changes the SDK.
    if (value == "Quest") currentVRSDK_ = VRSDK::OculusQuest;
  }
}

}  // namespace brindlow
