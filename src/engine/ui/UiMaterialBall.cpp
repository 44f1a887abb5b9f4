#include "engine/ui/UiMaterialBall.h"

#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Material.h"
#include "engine/render/Texture.h"
#include "engine/ui/UiPainter.h"

namespace engine {

COMPONENT(UiMaterialBall, BASE(UiGraphic), FIELD(resolution_))

namespace {

// Here z points at the viewer, and colours are amounts of light: the square of what is shown, near enough.
const Vec3 kLamp = glm::normalize(Vec3(-0.45f, 0.65f, 0.6f));
constexpr int kChecksAcross = 6;

struct Surface {
  Vec3 color;
  float alpha, metallic, roughness;
};

// A bright ceiling, a dark floor and one lamp, the more blurred the rougher the surface that mirrors them.
float Studio(Vec3 direction, float roughness) {
  const float blur = 0.04f + 1.5f * roughness * roughness;
  const float room = 0.12f + 0.68f * glm::smoothstep(-blur, blur, direction.y + 0.25f);
  const float spread = 0.012f + 0.7f * roughness * roughness * roughness;
  const float falloff = 1 / (1 + (1 - glm::dot(direction, kLamp)) / spread);
  return room + falloff * falloff * falloff * 0.4f / spread;
}

Vec3 Shade(const Surface& surface, Vec3 normal, float behind) {
  const float grazing = (1 - normal.z) * (1 - normal.z) * (1 - normal.z) * (1 - normal.z);
  const Vec3 facing = glm::mix(Vec3(0.04f), surface.color, surface.metallic);
  const Vec3 mirrored = glm::mix(facing, Vec3(1), grazing * (1 - surface.roughness)) *
                        Studio(2 * normal.z * normal - Vec3(0, 0, 1), surface.roughness);
  const float light = 0.25f + 0.1f * normal.y + 0.7f * std::max(glm::dot(normal, kLamp), 0.0f);
  return glm::mix(Vec3(behind), surface.color * (1 - surface.metallic) * light, surface.alpha) + mirrored;
}

// What is see-through shows a chequered ground.
Image PaintBall(const Material& material, int size) {
  const Color color = material.MainColor();
  const Vec3 shown(color.r, color.g, color.b);
  const Surface surface{shown * shown, color.a, material.GetFloat("_Metallic"), 1 - material.GetFloat("_Smoothness")};
  const float half = static_cast<float>(size) / 2;
  Image image(size, size);
  for (int y = 0; y < size; ++y) {
    for (int x = 0; x < size; ++x) {
      const Vec2 at = (Vec2(x, size - 1 - y) + 0.5f - half) / (half - 1);
      const float radius = glm::length(at);
      const Vec3 normal(at / std::max(radius, 1.0f), std::sqrt(std::max(1 - radius * radius, 0.0f)));
      const bool isLightCheck = (x * kChecksAcross / size + y * kChecksAcross / size) % 2 == 0;
      const Vec3 pixel = glm::sqrt(Shade(surface, normal, isLightCheck ? 0.3f : 0.06f));
      image.At(x, y) = ToColor32({pixel.x, pixel.y, pixel.z, (1 - radius) * half + 0.5f});
    }
  }
  return image;
}

}  // namespace

void UiMaterialBall::SetMaterial(std::shared_ptr<engine::Material> material) {
  material_ = std::move(material);
  picture_ = nullptr;
  MarkChanged();
}

void UiMaterialBall::Draw(UiPainter& painter, const Rect& rect) {
  if (!material_) return;
  if (!picture_)
    picture_ = std::make_shared<Texture>(material_->Name(), PaintBall(*material_, resolution_),
                                         TextureOptions{.wrap = TextureWrap::Clamp});
  const Vec2 half(std::min(rect.Width(), rect.Height()) / 2);
  painter.Picture({rect.Centre() - half, rect.Centre() + half}, {{0, 0}, {1, 1}}, Color(), picture_);
}

}  // namespace engine
