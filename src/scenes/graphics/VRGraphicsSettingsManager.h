#pragma once

#include "input/player/DeviceManager.h"
#include "scenes/graphics/GraphicsSettingsManager.h"

namespace brindlow {

// The graphics settings of the headset build: presets and materials of its own, and the eye textures' resolution.
class VRGraphicsSettingsManager : public GraphicsSettingsManager {
  RECORD(VRGraphicsSettingsManager);

 public:
  const brindlow::ModelMaterials& ModelMaterials() const override { return androidModelMaterials_; }
  const Preset& GetPresetFromIndex(int index) const override;

 protected:
  void OnWake() override;
  void ApplyGraphicsSettingsPreset(const Preset& preset, const Preset* previous) override;

 private:
  void ApplyEyeTextureScale();

  AuthoredGraphicsPreset androidLowPreset_, androidMediumPreset_, androidHighPreset_, androidCustomPresetConfig_;
  brindlow::ModelMaterials androidModelMaterials_;
  engine::Ref<DeviceManager> deviceManager_;  // none: that of the player's rig
};

}  // namespace brindlow
