/*
 * Stores the current headset family and looks up the icon and controller model for any family.
 * SetDevicePlatform announces changes, while the coarser platform type is worked out on request
 * and then kept. The lookups take the family as an argument, so they also serve families other
 * than the current one.
 */
#include "input/player/DeviceManager.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/ui/Sprite.h"

namespace brindlow {

using engine::SceneObject;

COMPONENT(DeviceManager, FIELD(devicePlatform_), FIELD(desktopIcon_), FIELD(viveIcon_), FIELD(oculusIcon_),
          FIELD(windowsMRIcon_), FIELD(indexIcon_), FIELD(holoLensIcon_), FIELD(holoLens2Icon_), FIELD(magicLeapIcon_),
          FIELD(viveController_), FIELD(oculusController_), FIELD(windowsMRController_), FIELD(indexController_),
          FIELD(focus3RightController_), FIELD(focus3LeftController_), FIELD(handController_))

void DeviceManager::OnWake() {
  if (!Instance) Instance = this;
}

void DeviceManager::SetDevicePlatform(DevicePlatform platform) {
  // The event is raised only for a real change, and after the new value is stored.
  if (platform == devicePlatform_) return;
  devicePlatform_ = platform;
  DevicePlatformChanged();
}

DeviceManager::Icon DeviceManager::GetDevicePlatformIcon(DevicePlatform platform) const {
  switch (platform) {
    case DevicePlatform::None:
      return nullptr;
    case DevicePlatform::Desktop:
      return desktopIcon_;
    case DevicePlatform::Vive:
    // The Focus 3 has no icon of its own and shares the Vive's.
    case DevicePlatform::HTCFocus3:
      return viveIcon_;
    case DevicePlatform::Oculus:
      return oculusIcon_;
    case DevicePlatform::WindowsMR:
      return windowsMRIcon_;
    case DevicePlatform::Index:
      return indexIcon_;
    case DevicePlatform::HoloLens:
      return holoLensIcon_;
    case DevicePlatform::HoloLens2:
      return holoLens2Icon_;
    case DevicePlatform::MagicLeap:
      return magicLeapIcon_;
  }
  // Reached only by a number outside the enum.
  return nullptr;
}

DeviceManager::Model DeviceManager::ControllerOf(DevicePlatform platform, bool isPrimary) const {
  switch (platform) {
    case DevicePlatform::Vive:
      return viveController_;
    case DevicePlatform::Oculus:
      return oculusController_;
    case DevicePlatform::WindowsMR:
      return windowsMRController_;
    case DevicePlatform::Index:
      return indexController_;
    case DevicePlatform::HoloLens2:
      return handController_;
    case DevicePlatform::HTCFocus3:
      // The only family with a separate model for each hand; the others are mirrored in
      // GetDevicePlatformController.
      return isPrimary ? focus3RightController_ : focus3LeftController_;
    // None, Desktop, HoloLens and MagicLeap have no controller model.
    default:
      return nullptr;
  }
}

SceneObject* DeviceManager::GetDevicePlatformController(DevicePlatform platform, bool primaryController) const {
  SceneObject* container = Owner().World().Create("ControllerContainer");
  const Model model = ControllerOf(platform, primaryController);
  // A family without a model, or with its field left empty, gets an empty object, so the container
  // always has a child.
  SceneObject* controller = model ? model->Make(container) : Owner().World().Create("EmptyController", container);
  controller->SetActive(true);
  // Turns the one shared model into its counterpart for the other hand by flipping it along x: a
  // local x of 0.1 becomes -0.1 and an x scale of 1 becomes -1. The Focus 3 is left out because
  // its second model is already made for that hand.
  if (!primaryController && platform != DevicePlatform::HTCFocus3) {
    constexpr engine::Vec3 kMirror{-1, 1, 1};
    controller->SetLocalPosition(controller->LocalPosition() * kMirror);
    controller->SetLocalScale(controller->LocalScale() * kMirror);
  }
  return container;
}

std::optional<DeviceManager::PlatformType> DeviceManager::GetDevicePlatformType() {
  // While the platform is None the result stays empty and undecided, so a later call tries again.
  // What counts is the platform at the first call that finds one: if that is Desktop, a later
  // change to Vive still gives Desktop.
  if (platformType_ || devicePlatform_ == DevicePlatform::None) return platformType_;
  switch (devicePlatform_) {
    case DevicePlatform::Desktop:
      return platformType_ = PlatformType::Desktop;
    case DevicePlatform::HoloLens:
    case DevicePlatform::HoloLens2:
    case DevicePlatform::MagicLeap:
      return platformType_ = PlatformType::HoloLens;
    // Vive, Oculus, WindowsMR, Index and HTCFocus3 all end here; PlatformType::VR is never
    // returned.
    default:
      return platformType_ = PlatformType::VR_Android;
  }
}

}  // namespace brindlow
