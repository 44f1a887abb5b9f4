#include "engine/render/Camera.h"

#include <glm/gtc/constants.hpp>

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/render/Renderer.h"
#include "engine/render/RenderScene.h"
#include "engine/render/Texture.h"

namespace engine {

COMPONENT(Camera, FIELD(fieldOfView_), FIELD(isOrthographic_), FIELD(halfHeight_), FIELD(nearDistance_),
          FIELD(farDistance_), FIELD(layerMask_), FIELD(order_), FIELD(background_), FIELD(backgroundColor_),
          FIELD(target_))

void Camera::OnEnable() {
  RenderScene::Get().cameras.push_back(this);
}
void Camera::OnDisable() {
  std::erase(RenderScene::Get().cameras, this);
}

Camera* Camera::Main() {
  Camera* main = nullptr;
  for (Camera* camera : RenderScene::Get().cameras)
    if (!camera->target_ && (!main || camera->order_ < main->order_)) main = camera;
  return main;
}

bool Camera::Render() {
  Renderer* renderer = Renderer::Get();
  return renderer && target_ && renderer->Draw(*this);
}

Image Camera::TakePicture(Int2 size) {
  Renderer* renderer = Renderer::Get();
  return renderer ? renderer->Picture(*this, size) : Image();
}

// Six square pictures, then each pixel of the panorama from the one that shows it.
Image Camera::TakePanorama(Int2 size) {
  Renderer* renderer = Renderer::Get();
  if (!renderer || size.x < 1 || size.y < 1) return {};
  const int side = std::max(size.x / 4, 16);
  const Quat turns[] = {glm::angleAxis(0.0f, kUp),
                        glm::angleAxis(glm::half_pi<float>(), kUp),
                        glm::angleAxis(glm::pi<float>(), kUp),
                        glm::angleAxis(-glm::half_pi<float>(), kUp),
                        glm::angleAxis(-glm::half_pi<float>(), kRight),
                        glm::angleAxis(glm::half_pi<float>(), kRight)};
  Image sides[6];
  for (int i = 0; i < 6; ++i) sides[i] = renderer->CubeSide(*this, side, turns[i]);

  Image panorama(size.x, size.y);
  for (int y = 0; y < size.y; ++y) {
    const float height = (0.5f - (y + 0.5f) / size.y) * glm::pi<float>();
    for (int x = 0; x < size.x; ++x) {
      const float around = ((x + 0.5f) / size.x - 0.5f) * glm::two_pi<float>();
      const Vec3 direction(std::sin(around) * std::cos(height), std::sin(height), std::cos(around) * std::cos(height));
      int best = 0;
      Vec3 local(0);
      for (int i = 0; i < 6; ++i) {
        const Vec3 turned = glm::conjugate(turns[i]) * direction;
        if (turned.z > local.z) best = i, local = turned;
      }
      const auto pixel = [&](float slope) {
        return glm::clamp(static_cast<int>((slope * 0.5f + 0.5f) * side), 0, side - 1);
      };
      panorama.At(x, y) = sides[best].At(pixel(local.x / local.z), pixel(-local.y / local.z));
    }
  }
  return panorama;
}

Vec3 Camera::WorldToView(Vec3 point, float aspect) const {
  const Vec3 local = glm::conjugate(Owner().Rotation()) * (point - Owner().Position());
  const float half = isOrthographic_ ? halfHeight_ : std::tan(glm::radians(fieldOfView_) / 2) * local.z;
  return {local.x / (half * aspect) * 0.5f + 0.5f, local.y / half * 0.5f + 0.5f, local.z};
}

Ray Camera::ViewToRay(Vec2 place, float aspect) const {
  const Vec2 at = (place * 2.0f - 1.0f) * Vec2(aspect, 1);
  const Quat rotation = Owner().Rotation();
  if (isOrthographic_) return {Owner().Position() + rotation * Vec3(at * halfHeight_, 0), rotation * kForward};
  const Vec2 slopes = at * std::tan(glm::radians(fieldOfView_) / 2);
  return {Owner().Position(), glm::normalize(rotation * Vec3(slopes, 1))};
}

}  // namespace engine
