#pragma once

#include "scenes/graphics/URPAssetManager.h"

namespace brindlow {

// The pipeline settings of the headset build, whose presets also set the render scale.
class VRURPAssetManager : public URPAssetManager {
  RECORD(VRURPAssetManager);

 public:
  void Initialise() override;
  void ApplyGraphicsSettingsToURPAsset(const GraphicsSettingsPreset& preset, RenderPipelineAsset& asset) override;

 private:
  std::vector<URPAsset> androidURPAssets_;
};

}  // namespace brindlow
