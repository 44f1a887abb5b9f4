/*
 * Uses presets and materials for the headset and sets the renderer's eye texture scale from the
 * preset in use. Applying a preset runs the base class's work first and the eye scale after it. A
 * change of device platform reruns just the scale, since one platform fixes it at 1 whatever the
 * preset says.
 */
#include "scenes/graphics/VRGraphicsSettingsManager.h"

#include "engine/data/Fields.h"
#include "engine/render/Renderer.h"

using namespace engine;

namespace brindlow {

COMPONENT(VRGraphicsSettingsManager, BASE(GraphicsSettingsManager), FIELD(androidLowPreset_),
          FIELD(androidMediumPreset_), FIELD(androidHighPreset_), FIELD(androidCustomPresetConfig_),
          FIELD(androidModelMaterials_), FIELD(deviceManager_))

void VRGraphicsSettingsManager::OnWake() {
  if (!deviceManager_) deviceManager_ = DeviceManager::Instance;
  GraphicsSettingsManager::OnWake();
  if (deviceManager_) deviceManager_->DevicePlatformChanged.Add(this, &VRGraphicsSettingsManager::ApplyEyeTextureScale);
}

const GraphicsSettingsPreset& VRGraphicsSettingsManager::GetPresetFromIndex(int index) const {
  if (index == 0) return androidLowPreset_;
  if (index == 1) return androidMediumPreset_;
  if (index == 2) return androidHighPreset_;
  // The authored custom preset stands in only until a custom one exists; from then on this index
  // goes to the base class.
  if (index == CUSTOM_PRESET_INDEX && !HasCustomPreset()) return androidCustomPresetConfig_;
  return GraphicsSettingsManager::GetPresetFromIndex(index);
}

void VRGraphicsSettingsManager::ApplyGraphicsSettingsPreset(const Preset& preset, const Preset* previous) {
  GraphicsSettingsManager::ApplyGraphicsSettingsPreset(preset, previous);
  ApplyEyeTextureScale();
  // Without a previous preset there is nothing to compare with, so the percentage counts as
  // changed.
  if (!previous || previous->SmallMeshScreenPercentage != preset.SmallMeshScreenPercentage)
    OnSmallMeshScreenPercentageChanged();
}

void VRGraphicsSettingsManager::ApplyEyeTextureScale() {
  Renderer* renderer = Renderer::Get();
  if (!renderer) return;
  const bool isFixed = deviceManager_ && deviceManager_->CurrentDevicePlatform() == DevicePlatform::HTCFocus3;
  // Starting from the current settings keeps the other fields, since SetQuality takes the whole
  // set.
  QualitySettings quality = renderer->Quality();
  quality.eyeScale = isFixed ? 1 : CurrentInUsePreset().EyeTextureResolutionScale;
  renderer->SetQuality(quality);
}

}  // namespace brindlow
