/*
 * Adds a light's pointer to RenderScene's list on enabling and erases it on disabling, so that
 * FindSun and DescribeLamps meet enabled lights.
 */
#include "engine/render/Light.h"

#include "engine/data/Fields.h"
#include "engine/render/RenderScene.h"

namespace engine {

COMPONENT(Light, FIELD(type_), FIELD(color_), FIELD(intensity_), FIELD(range_), FIELD(spotAngle_), FIELD(shadows_),
          FIELD(shadowResolution_), FIELD(shadowStrength_), FIELD(layerMask_))

void Light::OnEnable() {
  RenderScene::Get().lights.push_back(this);
}
void Light::OnDisable() {
  std::erase(RenderScene::Get().lights, this);
}

}  // namespace engine
