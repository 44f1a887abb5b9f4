#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "shell/IPlayerRig.h"

namespace brindlow {

class DeviceManager;

// The run-time that drives the headset.
enum class VRSDK { SteamVR, OculusQuest, Wave, OpenXR };
ENUM_NAMES(VRSDK, SteamVR, OculusQuest, Wave, OpenXR)

// Detects the headset's family from its name and the command line, and gives access to the player rig.
class VQManager : public engine::Component, public IPlayerRig {
  RECORD(VQManager);

 public:
  static constexpr int kOrder = -600;
  static constexpr std::string_view DeviceOverride = "-DeviceOverride";
  static inline engine::Ref<VQManager> Instance;

  VRSDK CurrentVRSDK() const { return currentVRSDK_; }
  engine::SceneObject* CurrentVRPlayer() const override { return currentVRPlayer_; }

  // No caller yet.
  void SetCurrentVRSDK(VRSDK sdk) { currentVRSDK_ = sdk; }

 protected:
  void OnWake() override;

 private:
  void DetectByName(std::string_view headset);
  void ReadOverrides(const std::vector<std::string>& arguments);

  VRSDK currentVRSDK_ = VRSDK::OpenXR;
  engine::Ref<engine::SceneObject> xrOrigin_;
  engine::Ref<DeviceManager> deviceManager_;
  engine::Ref<engine::SceneObject> currentVRPlayer_;
};

}  // namespace brindlow
