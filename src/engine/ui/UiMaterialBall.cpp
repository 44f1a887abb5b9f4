/*
 * Paints a lit sphere on the CPU into a square picture and shows that picture as one quad. Draw
 * paints it when none is kept, and SetMaterial drops it, so a material that was edited in place
 * keeps its old look until it is set again. For each pixel PaintBall derives a normal,
 * SurfaceSampler turns that into surface values, Shade lights them and ToShown encodes the linear
 * result.
 */
#include "engine/ui/UiMaterialBall.h"

#include <glm/gtc/constants.hpp>

#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Material.h"
#include "engine/render/MaterialLook.h"
#include "engine/render/Texture.h"
#include "engine/ui/UiPainter.h"

namespace engine {

COMPONENT(UiMaterialBall, BASE(UiGraphic), FIELD(resolution_))

namespace {

// Here z points at the viewer, and colours are linear.
const Vec3 kLamp = glm::normalize(Vec3(-0.45f, 0.65f, 0.6f));
constexpr int kChecksAcross = 6;

struct Surface {
  Vec3 color, emission;
  float alpha, metallic, roughness;
};

// The material's maps, as the scene's shader applies them, wrapped once around the half of the ball that is seen.
class SurfaceSampler {
 public:
  explicit SurfaceSampler(const Material& material)
      : data_(DataOf(material)),
        baseMap_(material.MainTexture()),
        surfaceMap_(material.GetTexture("_MetallicGlossMap")),
        emissionMap_(material.GetTexture("_EmissionMap")) {}

  Surface At(Vec3 normal) const {
    Surface surface{Vec3(data_.color), Vec3(data_.emission), data_.color.a, data_.surface.x, 1 - data_.surface.y};
    if (data_.maps == 0) return surface;
    // Both angles lie within a quarter turn of the centre, so dividing by pi and adding 0.5 gives
    // 0..1: the normal (0, 0, 1) lands on (0.5, 0.5) and (1, 0, 0) on (1, 0.5). The clamp keeps
    // rounding from pushing asin out of its domain.
    const Vec2 place =
        Vec2(std::atan2(normal.x, normal.z), std::asin(glm::clamp(normal.y, -1.0f, 1.0f))) / glm::pi<float>() + 0.5f;
    const Vec2 uv = place * Vec2(data_.mapTransform) + Vec2(data_.mapTransform.z, data_.mapTransform.w);
    if (const auto texel = Texel(baseMap_.get(), uv)) {
      surface.color *= ToLight(*texel);
      surface.alpha *= texel->a;
    }
    // The map's red replaces the material's metallic value, while its alpha scales the smoothness.
    if (const auto texel = Texel(surfaceMap_.get(), uv)) {
      surface.metallic = texel->r;
      surface.roughness = 1 - data_.surface.y * texel->a;
    }
    if (const auto texel = Texel(emissionMap_.get(), uv)) surface.emission *= ToLight(*texel);
    return surface;
  }

 private:
  static std::optional<Color> Texel(const Texture* map, Vec2 uv) {
    if (!map || map->Picture().IsEmpty()) return std::nullopt;
    // The fraction repeats the map beyond 0..1, and the clamp catches one that rounds up to 1. The
    // row is flipped: with 4 rows, v = 0 reads row 3.
    const Int2 at = glm::clamp(Int2(glm::fract(uv) * Vec2(map->Size())), Int2(0), map->Size() - 1);
    return ToColor(map->Picture().At(at.x, map->Size().y - 1 - at.y));
  }

  MaterialData data_;
  std::shared_ptr<Texture> baseMap_, surfaceMap_, emissionMap_;
};

float ToShown(float light) {
  return light <= 0.0031308f ? light * 12.92f : 1.055f * std::pow(light, 1 / 2.4f) - 0.055f;
}

// A bright ceiling, a dark floor and one lamp, the more blurred the rougher the surface that mirrors them.
float Studio(Vec3 direction, float roughness) {
  const float blur = 0.04f + 1.5f * roughness * roughness;
  const float room = 0.12f + 0.68f * glm::smoothstep(-blur, blur, direction.y + 0.25f);
  const float spread = 0.012f + 0.7f * roughness * roughness * roughness;
  // This is 1 straight at the lamp and a half where 1 - dot equals the spread. Dividing by the
  // spread below makes a smooth ball's highlight small and strong.
  const float falloff = 1 / (1 + (1 - glm::dot(direction, kLamp)) / spread);
  return room + falloff * falloff * falloff * 0.4f / spread;
}

Vec3 Shade(const Surface& surface, Vec3 normal, float behind) {
  const float grazing = (1 - normal.z) * (1 - normal.z) * (1 - normal.z) * (1 - normal.z);
  const Vec3 facing = glm::mix(Vec3(0.04f), surface.color, surface.metallic);
  // Studio gets the view direction mirrored about the normal; at the ball's centre that is the
  // viewer's own direction.
  const Vec3 mirrored = glm::mix(facing, Vec3(1), grazing * (1 - surface.roughness)) *
                        Studio(2 * normal.z * normal - Vec3(0, 0, 1), surface.roughness);
  const float light = 0.25f + 0.1f * normal.y + 0.7f * std::max(glm::dot(normal, kLamp), 0.0f);
  const Vec3 diffuse = surface.color * (1 - surface.metallic) * light;
  // Reflections are added after the blend, so they stay at full strength on a transparent ball.
  return glm::mix(Vec3(behind), diffuse + surface.emission, surface.alpha) + mirrored;
}

// Transparent materials are shown over a checkerboard.
Image PaintBall(const Material& material, int size) {
  const SurfaceSampler sampler(material);
  const float half = static_cast<float>(size) / 2;
  Image image(size, size);
  for (int y = 0; y < size; ++y) {
    for (int x = 0; x < size; ++x) {
      // The ball's radius is one pixel less than half the picture, which leaves room for the
      // smoothed rim. For 80 pixels, x = 0 gives -39.5 / 39.
      const Vec2 at = (Vec2(x, size - 1 - y) + 0.5f - half) / (half - 1);
      const float radius = glm::length(at);
      // Pixels just outside take the normal of the nearest rim point, so the smoothed edge has a
      // proper colour too.
      const Vec3 normal(at / std::max(radius, 1.0f), std::sqrt(std::max(1 - radius * radius, 0.0f)));
      const bool isLightCheck = (x * kChecksAcross / size + y * kChecksAcross / size) % 2 == 0;
      const Vec3 pixel = Shade(sampler.At(normal), normal, isLightCheck ? 0.3f : 0.06f);
      // Alpha falls over about one pixel and is 0.5 on the rim itself.
      image.At(x, y) = ToColor32({ToShown(pixel.x), ToShown(pixel.y), ToShown(pixel.z), (1 - radius) * half + 0.5f});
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
