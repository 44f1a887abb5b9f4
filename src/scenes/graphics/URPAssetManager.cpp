/*
 * Keeps one set of pipeline settings per content type, writes the chosen graphics preset into all
 * of them, and passes the set in use to the renderer. The authored list is copied into a map on
 * first use; UseURPAsset picks the current key, and UpdateRenderer copies that entry into the
 * renderer's quality settings. As a preset reaches every entry, a later switch of type needs no
 * reapplying.
 */
#include "scenes/graphics/URPAssetManager.h"

#include "engine/data/Fields.h"
#include "engine/render/Renderer.h"

using namespace engine;

namespace brindlow {

FIELDS(RenderPipelineAsset, FIELD(MsaaSampleCount), FIELD(SmallMeshScreenPercentage), FIELD(ShadowDistance),
       FIELD(RenderScale), FIELD(AmbientOcclusion))
FIELDS(URPAsset, FIELD(AssetType), FIELD(RenderPipelineAsset))
COMPONENT(URPAssetManager, FIELD(defaultURPAssetType_), FIELD(urpAssetCollection_))

void URPAssetManager::Initialise() {
  // The flag is set before the rest runs because UseURPAsset calls GetAssetByType, which calls
  // Initialise again; set at the end, it would let them recurse without end.
  if (std::exchange(hasInitialised_, true)) return;
  // try_emplace keeps the first entry when a type is listed twice.
  for (const URPAsset& asset : urpAssetCollection_)
    allURPAssets_.try_emplace(asset.AssetType, asset.RenderPipelineAsset);
  UseURPAsset(defaultURPAssetType_);
}

void URPAssetManager::UseURPAsset(URPAssetTypeEnum type) {
  if (!GetAssetByType(type) || type == currentInUseURPAssetType_) return;
  currentInUseURPAssetType_ = type;
  UpdateRenderer();
}

RenderPipelineAsset* URPAssetManager::GetAssetByType(URPAssetTypeEnum type) {
  Initialise();
  const auto found = allURPAssets_.find(type);
  return found == allURPAssets_.end() ? nullptr : &found->second;
}

void URPAssetManager::ApplyGraphicsSettingsToURPAssets(const GraphicsSettingsPreset& preset) {
  Initialise();
  for (auto& [type, asset] : allURPAssets_) ApplyGraphicsSettingsToURPAsset(preset, asset);
  UpdateRenderer();
}

void URPAssetManager::ApplyGraphicsSettingsToURPAsset(const GraphicsSettingsPreset& preset,
                                                      RenderPipelineAsset& asset) {
  // An index from 0 to 3 becomes 1, 2, 4 or 8 samples, so 2 gives 1 << 2 = 4. Anything else gives
  // 0, which also means off.
  asset.MsaaSampleCount = preset.AntiAliasing >= 0 && preset.AntiAliasing <= 3 ? 1 << preset.AntiAliasing : 0;
  asset.SmallMeshScreenPercentage = preset.SmallMeshScreenPercentage;
  asset.ShadowDistance = preset.ShadowCastDistance;
  asset.RenderScale = preset.EyeTextureResolutionScale;
}

void URPAssetManager::UpdateRenderer() {
  const RenderPipelineAsset* asset = GetAssetByType(currentInUseURPAssetType_);
  Renderer* renderer = Renderer::Get();
  if (!asset || !renderer) return;
  QualitySettings quality = renderer->Quality();
  quality.samples = asset->MsaaSampleCount;
  quality.shadowDistance = asset->ShadowDistance;
  quality.renderScale = asset->RenderScale;
  quality.occlusion = asset->AmbientOcclusion;
  // This limit holds for handles, pins and cursors too, so it stays small. Models get theirs from LODGroupsHandler.
  quality.minimumScreenSize = std::min(QualitySettings().minimumScreenSize, asset->SmallMeshScreenPercentage * 0.01f);
  renderer->SetQuality(quality);
}

}  // namespace brindlow
