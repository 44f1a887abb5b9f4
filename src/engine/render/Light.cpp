#include "engine/render/Light.h"

#include "engine/data/Fields.h"
#include "engine/render/RenderScene.h"

namespace engine {

COMPONENT(Light, FIELD(color_), FIELD(intensity_), FIELD(castsShadows_), FIELD(shadowStrength_), FIELD(layerMask_))

void Light::OnEnable() {
  RenderScene::Get().lights.push_back(this);
}
void Light::OnDisable() {
  std::erase(RenderScene::Get().lights, this);
}

}  // namespace engine
