/*
 * Keeps three things apart: the preset in use, the working copy being edited, and the stored
 * custom preset. Choosing a preset fills the working copy, and the first edit of a built-in one
 * turns the selection into Custom. Nothing reaches the renderer, lights or models until
 * ApplyCurrentConfiguration, which makes the selection the one in use, saves a changed custom
 * preset and sends out the values. On waking, the remembered choice and the custom file are read
 * before the first application.
 */
#include "scenes/graphics/GraphicsSettingsManager.h"

#include <cmath>

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/data/Preferences.h"
#include "engine/data/SetAside.h"
#include "engine/data/Xml.h"
#include "engine/render/Renderer.h"
#include "model/LODGroupsHandler.h"
#include "shell/DataFolders.h"

using namespace engine;

namespace brindlow {

COMPONENT(GraphicsSettingsManager, FIELD(urpAssetManager_), FIELD(lowPreset_), FIELD(mediumPreset_), FIELD(highPreset_),
          FIELD(customPreset_), FIELD(modelMaterials_), FIELD(deviceManager_))

namespace {

using Helper = GraphicsSettingsPresetHelper;
constexpr int kLowIndex = 0, kMediumIndex = 1, kHighIndex = 2;

// Infinity and NaN have to be caught on reading. A NaN differs even from itself, so the comparison
// of mesh percentages when applying would report a change every time.
bool IsFinite(const GraphicsSettingsPreset& preset) {
  return std::isfinite(preset.SmallMeshScreenPercentage) && std::isfinite(preset.ShadowCastDistance) &&
         std::isfinite(preset.FrameRateLimit) && std::isfinite(preset.EyeTextureResolutionScale);
}

}  // namespace

void GraphicsSettingsManager::OnWake() {
  Instance = this;
  if (!deviceManager_) deviceManager_ = DeviceManager::Instance;
  // The custom configuration isn't loaded yet, so this checks the four authored presets. A bad one
  // is logged but stays in use.
  for (int index = kLowIndex; index <= CUSTOM_PRESET_INDEX; ++index)
    if (!GetPresetFromIndex(index).MeetsConstraints())
      Log::Error("[Graphics] Preset {} has a value out of range", index);
  if (ModelMaterials().OpaqueMaterial) brindlow::ModelMaterials::SetCurrent(ModelMaterials());
  // This has to be subscribed before the first application below, which raises the event. The
  // handler passes a fraction: 5 percent arrives as 0.05.
  OnSmallMeshScreenPercentageChanged.Add(
      this, [this] { LODGroupsHandler::SetSmallMeshScreenPercentage(CurrentInUseSmallMeshScreenPercentage()); });

  const int stored = Preferences::Instance().GetInt(PREVIOUS_GRAPHICS_PRESET_INDEX, kMediumIndex);
  // A stored index outside the known presets, such as -1, falls back to Medium, which is also the
  // default when nothing is stored.
  currentInUsePresetIndex_ = stored >= kLowIndex && stored <= CUSTOM_PRESET_INDEX ? stored : kMediumIndex;
  customGraphicsPresetFilePath_ = PersistentDataFolder() / CUSTOM_GRAPHICS_PRESET_FILE_NAME;
  // While customPresetConfig_ is empty, GetPresetFromIndex returns the authored custom preset,
  // which serves here as the fallback for a file that is absent or unusable.
  const Preset custom = ReadCustomPreset().value_or(GetPresetFromIndex(CUSTOM_PRESET_INDEX));
  Helper::Copy(custom, customPresetConfig_.emplace(), true);
  ResetToInUseConfiguration();
  // There is no previous preset yet, so the mesh percentage is announced whatever its value.
  ApplyGraphicsSettingsPreset(GetPresetFromIndex(currentInUsePresetIndex_), nullptr);
  if (deviceManager_) deviceManager_->DevicePlatformChanged.Add(this, &GraphicsSettingsManager::ApplyEyeTextureScale);
}

const GraphicsSettingsPreset& GraphicsSettingsManager::GetPresetFromIndex(int index) const {
  if (index == kLowIndex) return lowPreset_;
  if (index == kHighIndex) return highPreset_;
  if (index != CUSTOM_PRESET_INDEX) return mediumPreset_;
  // From waking on, the user's own values take the place of the authored ones.
  if (customPresetConfig_) return *customPresetConfig_;
  return customPreset_;
}

// The working copy ------------------------------------------------------------------------------

void GraphicsSettingsManager::ChangePreset(int index) {
  currentSelectedPresetIndex_ = index;
  Helper::Copy(GetPresetFromIndex(index), currentSelectedPreset_);
}

std::optional<Helper::Value> GraphicsSettingsManager::GetValueFromPreset(GraphicsOption option) const {
  // The choice of preset isn't a value inside a preset, so it is answered from the index.
  if (option == GraphicsOption::Preset) return currentSelectedPresetIndex_;
  return Helper::GetValue(currentSelectedPreset_, option);
}

std::string GraphicsSettingsManager::GetSliderText(GraphicsOption option) const {
  return presetHelper_.GetValueText(currentSelectedPreset_, option);
}

bool GraphicsSettingsManager::OnSelectionValueChanged(GraphicsOption option, int value) {
  if (option != GraphicsOption::Preset) return Edit(option, value);
  // Choosing a preset overwrites the working copy, and edits that weren't applied are lost.
  ChangePreset(value);
  return true;
}

bool GraphicsSettingsManager::Edit(GraphicsOption option, Helper::Value value) {
  // The switch to Custom comes before the new value is set, because it refills the working copy
  // from the selected preset and would wipe out the edit.
  const bool becameCustom = ValueChangeForcesCustomPresetDisplay();
  Helper::SetValue(currentSelectedPreset_, option, value);
  return becameCustom;
}

bool GraphicsSettingsManager::ValueChangeForcesCustomPresetDisplay() {
  if (IsCurrentSelectedPresetCustom()) return false;
  CopyCurrentConfigToAlteredPreset();
  return true;
}

void GraphicsSettingsManager::CopyCurrentConfigToAlteredPreset() {
  // The copy needs the old index. If the index were changed first, the edit would start from the
  // stored custom preset instead of the one on display. Editing shadows on High, for example,
  // gives High's values with that one change.
  Helper::Copy(GetPresetFromIndex(currentSelectedPresetIndex_), currentSelectedPreset_, true);
  currentSelectedPresetIndex_ = CUSTOM_PRESET_INDEX;
}

bool GraphicsSettingsManager::CustomPresetIsUnchanged() const {
  return Helper::Equals(GetPresetFromIndex(CUSTOM_PRESET_INDEX), currentSelectedPreset_);
}

bool GraphicsSettingsManager::CurrentSelectionMatchesInUse() const {
  // For a built-in preset the index is enough, since any edit would have moved the selection to
  // Custom. Custom keeps its index while it is edited, so its values are compared too.
  return currentSelectedPresetIndex_ == currentInUsePresetIndex_ &&
         (!IsCurrentSelectedPresetCustom() || CustomPresetIsUnchanged());
}

std::vector<PendingChangeEntry> GraphicsSettingsManager::GetPendingPresetChanges() const {
  return presetHelper_.GetPresetDifferences(currentInUsePreset_, currentSelectedPreset_);
}

// Applying --------------------------------------------------------------------------------------

void GraphicsSettingsManager::ApplyCurrentConfiguration() {
  // This must be a copy: applying overwrites currentInUsePreset_, and a reference to it would hide
  // any change of the mesh percentage.
  const Preset previous = currentInUsePreset_;
  currentInUsePresetIndex_ = currentSelectedPresetIndex_;
  Preferences::Instance().SetInt(PREVIOUS_GRAPHICS_PRESET_INDEX, currentInUsePresetIndex_);
  if (IsCurrentSelectedPresetCustom() && !CustomPresetIsUnchanged()) {
    // Stored before the preset is looked up below, so that the edited values are applied. It also
    // makes the selection match the one in use by the time listeners are told.
    customPresetConfig_ = currentSelectedPreset_;
    SaveCustomPreset();
  }
  ApplyGraphicsSettingsPreset(GetPresetFromIndex(currentInUsePresetIndex_), &previous);
}

void GraphicsSettingsManager::ApplyGraphicsSettingsPreset(const Preset& preset, const Preset* previous) {
  // Set first, because the shadow, eye texture and mesh percentage steps read their values from
  // here rather than from the parameter.
  currentInUsePreset_ = preset;
  if (urpAssetManager_) urpAssetManager_->ApplyGraphicsSettingsToURPAssets(preset);
  ApplyShadowSettings();
  OnGraphicsPresetChanged();
  ApplyEyeTextureScale();
  if (!previous || previous->SmallMeshScreenPercentage != preset.SmallMeshScreenPercentage)
    OnSmallMeshScreenPercentageChanged();
}

void GraphicsSettingsManager::ApplyEyeTextureScale() {
  Renderer* renderer = Renderer::Get();
  if (!renderer) return;
  // One headset platform keeps a scale of 1 whatever the preset says. The platform can change
  // later, which is why this also runs on DevicePlatformChanged.
  const bool isFixed = deviceManager_ && deviceManager_->CurrentDevicePlatform() == DevicePlatform::HTCFocus3;
  // The current quality is read and written back whole, so only the eye scale changes.
  QualitySettings quality = renderer->Quality();
  quality.eyeScale = isFixed ? 1 : currentInUsePreset_.EyeTextureResolutionScale;
  renderer->SetQuality(quality);
}

void GraphicsSettingsManager::UpdateLightsCollection(const std::vector<Light*>& lights) {
  currentActiveLightsCollection_.assign(lights.begin(), lights.end());
  // New lights get the settings at once, without waiting for the next preset.
  ApplyShadowSettings();
}

void GraphicsSettingsManager::ApplyShadowSettings() {
  const Preset& preset = currentInUsePreset_;
  const LightShadows kind = preset.UseSoftShadows ? LightShadows::Soft : LightShadows::Hard;
  for (Light* light : currentActiveLightsCollection_) {
    if (!light) continue;
    light->SetShadows(preset.CastShadows ? kind : LightShadows::None);
    // The quality is limited to 0 to 2 before the cast: -1 becomes 0, and 5 becomes 2.
    light->SetShadowResolution(static_cast<ShadowResolution>(std::clamp(preset.ShadowQuality, 0, 2)));
  }
}

void GraphicsSettingsManager::ChangeInUseURPAsset(URPAssetTypeEnum type) {
  if (urpAssetManager_) urpAssetManager_->UseURPAsset(type);
}

URPAssetTypeEnum GraphicsSettingsManager::CurrentInUseURPAssetType() const {
  return urpAssetManager_ ? urpAssetManager_->CurrentURPAssetType() : URPAssetTypeEnum::Unknown;
}

// The custom preset's file ----------------------------------------------------------------------

std::optional<GraphicsSettingsPreset> GraphicsSettingsManager::ReadCustomPreset() const {
  const std::filesystem::path& file = customGraphicsPresetFilePath_;
  try {
    // Having no file is normal and isn't logged.
    if (!std::filesystem::exists(file)) return std::nullopt;
    const auto preset = ReadXmlFile<Preset>(file);
    if (IsFinite(preset)) return preset;
    Log::Warning("[Graphics] The custom preset holds a value that is no number");
  } catch (const std::exception& error) {
    Log::Warning("[Graphics] The custom preset can't be read: {}", error.what());
  }
  // Reached for a file that can't be read as well as for one with a value that isn't finite. The
  // caller then uses the authored preset.
  SetAside(file);
  return std::nullopt;
}

// Needs customPresetConfig_ to hold a value. A failed write is only logged, so the custom preset
// still applies until the program ends.
void GraphicsSettingsManager::SaveCustomPreset() const {
  try {
    WriteXmlFile(customGraphicsPresetFilePath_, *customPresetConfig_, {.namespaces = true});
  } catch (const std::exception& error) {
    Log::Error("[Graphics] The custom preset can't be saved: {}", error.what());
  }
}

}  // namespace brindlow
