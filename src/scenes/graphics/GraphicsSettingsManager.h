#pragma once

#include <filesystem>
#include <optional>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "engine/render/Light.h"
#include "input/player/DeviceManager.h"
#include "model/ModelMaterials.h"
#include "scenes/graphics/GraphicsSettingsPresetHelper.h"
#include "scenes/graphics/URPAssetManager.h"

namespace brindlow {

// The graphics preset in use, the working copy that the settings panel edits, and the user's custom preset. Remembers
// the choice, and applies it to the renderer with its eye textures, the lights and the models.
class GraphicsSettingsManager : public engine::Component {
  RECORD(GraphicsSettingsManager);

 public:
  using Preset = GraphicsSettingsPreset;
  static constexpr int kOrder = -420;  // before the menus
  static constexpr int CUSTOM_PRESET_INDEX = Preset::kCustomIndex;
  static constexpr std::string_view PREVIOUS_GRAPHICS_PRESET_INDEX = "PreviousGraphicsSettingsIndex";
  static constexpr std::string_view CUSTOM_GRAPHICS_PRESET_FILE_NAME = "CustomGraphicsPreset.dat";
  static inline engine::Ref<GraphicsSettingsManager> Instance;

  engine::Event<> OnGraphicsPresetChanged;  // a preset was applied
  engine::Event<> OnSmallMeshScreenPercentageChanged;

  const brindlow::ModelMaterials& ModelMaterials() const { return modelMaterials_; }
  const Preset& GetPresetFromIndex(int index) const;  // Medium for an unknown one
  GraphicsSettingsPresetHelper& PresetHelper() { return presetHelper_; }

  // The working copy:
  void ChangePreset(int index);
  void ResetToInUseConfiguration() { ChangePreset(currentInUsePresetIndex_); }
  std::optional<GraphicsSettingsPresetHelper::Value> GetValueFromPreset(GraphicsOption option) const;
  std::string GetSliderText(GraphicsOption option) const;
  // An edit turns the selection into Custom. These return whether the selected preset has changed.
  bool OnToggleValueChanged(GraphicsOption option, bool value) { return Edit(option, value); }
  bool OnSliderValueChanged(GraphicsOption option, float value) { return Edit(option, value); }
  bool OnSelectionValueChanged(GraphicsOption option, int value);
  bool ValueChangeForcesCustomPresetDisplay();
  void CopyCurrentConfigToAlteredPreset();
  bool IsCurrentSelectedPresetCustom() const { return currentSelectedPresetIndex_ == CUSTOM_PRESET_INDEX; }
  bool CustomPresetIsUnchanged() const;
  bool CurrentSelectionMatchesInUse() const;
  std::vector<PendingChangeEntry> GetPendingPresetChanges() const;
  void ApplyCurrentConfiguration();

  // The preset in use:
  float CurrentInUseSmallMeshScreenPercentage() const { return currentInUsePreset_.SmallMeshScreenPercentage * 0.01f; }
  void UpdateLightsCollection(const std::vector<engine::Light*>& lights);  // its shadow settings apply to these
  void ChangeInUseURPAsset(URPAssetTypeEnum type);
  URPAssetTypeEnum CurrentInUseURPAssetType() const;

 protected:
  void OnWake() override;

 private:
  void ApplyGraphicsSettingsPreset(const Preset& preset, const Preset* previous);
  void ApplyEyeTextureScale();
  bool Edit(GraphicsOption option, GraphicsSettingsPresetHelper::Value value);
  void ApplyShadowSettings();
  std::optional<Preset> ReadCustomPreset() const;
  void SaveCustomPreset() const;

  engine::Ref<URPAssetManager> urpAssetManager_;
  AuthoredGraphicsPreset lowPreset_, mediumPreset_, highPreset_, customPreset_;
  brindlow::ModelMaterials modelMaterials_;
  engine::Ref<DeviceManager> deviceManager_;  // none: that of the player's rig

  GraphicsSettingsPresetHelper presetHelper_;
  int currentInUsePresetIndex_ = 0, currentSelectedPresetIndex_ = 0;
  Preset currentInUsePreset_, currentSelectedPreset_;
  std::optional<Preset> customPresetConfig_;  // from waking on
  std::vector<engine::Ref<engine::Light>> currentActiveLightsCollection_;
  std::filesystem::path customGraphicsPresetFilePath_;
};

using VRGraphicsSettingsManager = GraphicsSettingsManager;

}  // namespace brindlow
