#include "engine/render/Light.h"

#include "engine/render/RenderScene.h"

namespace engine {

void Light::OnEnable() {
  RenderScene::Get().lights.push_back(this);
}
void Light::OnDisable() {
  std::erase(RenderScene::Get().lights, this);
}

}  // namespace engine
