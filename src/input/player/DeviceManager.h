#pragma once

#include <memory>
#include <optional>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/scene/Template.h"
#include "input/player/DevicePlatform.h"

namespace engine {
class Sprite;
}

namespace brindlow {

// The family of the worn headset, with the icons and controllers that stand for each family.
class DeviceManager : public engine::Component {
  RECORD(DeviceManager);

 public:
  static constexpr int kOrder = -610;
  enum class PlatformType { None = 0, Desktop = 1, VR = 2, VR_Android = 4, HoloLens = 8 };
  enum class TrackingOriginMode { Floor };

  static inline engine::Ref<DeviceManager> Instance;  // the first one

  engine::Event<> DevicePlatformChanged;
  DevicePlatform CurrentDevicePlatform() const { return devicePlatform_; }
  void SetDevicePlatform(DevicePlatform platform);

  std::shared_ptr<engine::Sprite> GetDevicePlatformIcon(DevicePlatform platform) const;
  // A new object "ControllerContainer" with the family's controller in it.
  engine::SceneObject* GetDevicePlatformController(DevicePlatform platform, bool primaryController) const;
  // Decided by the first known platform; later changes don't count.
  std::optional<PlatformType> GetDevicePlatformType();

  // No caller yet.
  void SetXROriginTrackingMode(TrackingOriginMode) {}  // poses are always measured from the floor

 protected:
  void OnWake() override;

 private:
  using Model = std::shared_ptr<engine::Template>;
  using Icon = std::shared_ptr<engine::Sprite>;
  Model ControllerOf(DevicePlatform platform, bool isPrimary) const;

  DevicePlatform devicePlatform_ = DevicePlatform::None;
  Icon desktopIcon_, viveIcon_, oculusIcon_, windowsMRIcon_, indexIcon_, holoLensIcon_, holoLens2Icon_, magicLeapIcon_;
  Model viveController_, oculusController_, windowsMRController_, indexController_, focus3RightController_,
      focus3LeftController_, handController_;
  std::optional<PlatformType> platformType_;
};

}  // namespace brindlow
