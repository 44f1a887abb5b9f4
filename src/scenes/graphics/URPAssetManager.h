#pragma once

#include <map>
#include <vector>

#include "engine/core/Component.h"
#include "engine/data/Record.h"
#include "scenes/graphics/GraphicsSettingsPreset.h"

namespace brindlow {

enum class URPAssetTypeEnum { Unknown, ModelRendering, Cintoo };
ENUM_NAMES(URPAssetTypeEnum, Unknown, ModelRendering, Cintoo)

// The renderer's settings for one kind of content.
struct RenderPipelineAsset {
  RECORD(RenderPipelineAsset);
  int MsaaSampleCount = 4;  // below 2: off
  float SmallMeshScreenPercentage = 0;
  float ShadowDistance = 50;
  float RenderScale = 1;
  float AmbientOcclusion = 1;
};

struct URPAsset {
  RECORD(URPAsset);
  URPAssetTypeEnum AssetType = URPAssetTypeEnum::Unknown;
  brindlow::RenderPipelineAsset RenderPipelineAsset;
};

// Keeps a working copy of the pipeline settings for each kind of content, and hands the one in use to the renderer.
class URPAssetManager : public engine::Component {
  RECORD(URPAssetManager);

 public:
  static constexpr int kOrder = -430;  // before the graphics settings

  void Initialise();                        // once; every operation does it when needed
  void UseURPAsset(URPAssetTypeEnum type);  // nothing for a type without an asset
  URPAssetTypeEnum CurrentURPAssetType() const { return currentInUseURPAssetType_; }
  RenderPipelineAsset* GetDefaultURPAsset() { return GetAssetByType(defaultURPAssetType_); }
  RenderPipelineAsset* GetAssetByType(URPAssetTypeEnum type);
  void ApplyGraphicsSettingsToURPAssets(const GraphicsSettingsPreset& preset);
  void ApplyGraphicsSettingsToURPAsset(const GraphicsSettingsPreset& preset, RenderPipelineAsset& asset);

 protected:
  void OnWake() override { Initialise(); }

 private:
  void UpdateRenderer();

  std::vector<URPAsset> urpAssetCollection_;
  bool hasInitialised_ = false;
  URPAssetTypeEnum defaultURPAssetType_ = URPAssetTypeEnum::ModelRendering;
  URPAssetTypeEnum currentInUseURPAssetType_ = URPAssetTypeEnum::Unknown;
  std::map<URPAssetTypeEnum, RenderPipelineAsset> allURPAssets_;
};

using VRURPAssetManager = URPAssetManager;

}  // namespace brindlow
