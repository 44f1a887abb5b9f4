/*
 * Puts its own asset list in place before the base class builds its map, and writes the eye
 * texture scale as the render scale after the base class has applied a preset.
 */
#include "scenes/graphics/VRURPAssetManager.h"

#include "engine/data/Fields.h"

using namespace engine;

namespace brindlow {

COMPONENT(VRURPAssetManager, BASE(URPAssetManager), FIELD(androidURPAssets_))

void VRURPAssetManager::Initialise() {
  // Replacing the list later would do nothing, as the base class reads it just once.
  if (!hasInitialised_) urpAssetCollection_ = androidURPAssets_;
  URPAssetManager::Initialise();
}

void VRURPAssetManager::ApplyGraphicsSettingsToURPAsset(const GraphicsSettingsPreset& preset,
                                                        RenderPipelineAsset& asset) {
  URPAssetManager::ApplyGraphicsSettingsToURPAsset(preset, asset);
  asset.RenderScale = preset.EyeTextureResolutionScale;
}

}  // namespace brindlow
