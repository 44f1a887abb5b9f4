/*
 * Paints the faces of an environment cube from formulas alone, without any stored picture.
 * PaintSide turns each pixel into a direction with DirectionOn and asks LightFrom for its light,
 * which looks into Hall once for smooth surfaces and averages many looks for rough ones. Nothing
 * is kept between calls, so faces and levels can be painted in any order.
 */
#include "engine/render/StudioLight.h"

#include <glm/gtc/constants.hpp>

namespace engine::studio {

namespace {

// A smooth ramp from 0 to 1. It falls instead if `from` is the larger, which Stretch makes use of;
// the two must differ.
float Step(float from, float to, float x) {
  const float t = glm::clamp((x - from) / (to - from), 0.0f, 1.0f);
  return t * t * (3 - 2 * t);
}

// 1 within `halfWidth` of 0, falling to 0 over `softness`.
float Stretch(float x, float halfWidth, float softness) {
  // For a half width of 0.2 and a softness of 0.07 this is 1 up to 0.13, one half at 0.2 and 0
  // from 0.27 on.
  return Step(halfWidth + softness, halfWidth - softness, std::abs(x));
}

Vec3 Hall(Vec3 d, float blur) {
  const Vec3 ceiling(0.50f, 0.52f, 0.55f), wall(0.72f, 0.73f, 0.74f), floor(0.40f, 0.39f, 0.38f);
  Vec3 light = d.y > 0 ? glm::mix(wall, ceiling, Step(0.05f, 0.55f, d.y))
                       : glm::mix(wall, floor, Step(0.0f, 0.25f + blur, -d.y));
  // A darker stretch low on the walls draws the edges of bright metal.
  light *= 1 - 0.35f * Stretch(d.y - 0.08f, 0.05f, 0.05f + blur);
  // Tall windows all around give upright cylinders their gleam.
  const float around = std::atan2(d.x, d.z) / glm::two_pi<float>() * 5 + 0.35f;
  // The distance to the nearest whole number repeats five times in a full turn, which puts the
  // windows 72 degrees apart.
  const float window =
      Stretch(around - std::round(around), 0.11f, 0.07f + blur) * Stretch(d.y - 0.22f, 0.3f, 0.12f + blur);
  light = glm::mix(light * 0.72f, Vec3(1.75f, 1.8f, 1.9f), window);
  if (d.y > 0.08f) {
    // Where the direction meets a plane at height 1. The condition above keeps the divisor away
    // from zero.
    const Vec2 place = Vec2(d.x, d.z) / d.y;
    const float soft = 0.07f + blur;
    float lamps = 0;
    for (float row : {-2.1f, -0.7f, 0.7f, 2.1f})
      for (float part : {-2.4f, 0.0f, 2.4f})
        lamps += Stretch(place.x - row, 0.2f, soft) * Stretch(place.y - part, 0.95f, soft);
    // Starts from 0 at the height where the condition cuts in, so the lamps have no hard edge
    // there.
    light += Vec3(3.4f, 3.35f, 3.2f) * lamps * Step(0.08f, 0.3f, d.y);
  }
  return light;
}

// Mirrors the 32 bits and reads them as a fraction below 1: 1 gives 0.5, 2 gives 0.25 and 3 gives
// 0.75. Successive numbers thus spread evenly.
float Reverse(uint32_t bits) {
  bits = (bits << 16) | (bits >> 16);
  bits = ((bits & 0x00ff00ff) << 8) | ((bits & 0xff00ff00) >> 8);
  bits = ((bits & 0x0f0f0f0f) << 4) | ((bits & 0xf0f0f0f0) >> 4);
  bits = ((bits & 0x33333333) << 2) | ((bits & 0xcccccccc) >> 2);
  bits = ((bits & 0x55555555) << 1) | ((bits & 0xaaaaaaaa) >> 1);
  return static_cast<float>(bits) * 2.3283064e-10f;
}

// As seen in a surface of this roughness.
Vec3 LightFrom(Vec3 direction, float roughness) {
  // Near mirrors one look with slightly softened edges is enough; of the seven levels this takes 0
  // and 1, with roughness 0 and 1/6.
  if (roughness < 0.2f) return Hall(direction, roughness * 0.3f);
  // The helper axis must not be parallel to the direction, or the cross product would vanish.
  const Vec3 side = glm::normalize(glm::cross(std::abs(direction.y) < 0.9f ? kUp : kRight, direction));
  const Vec3 up = glm::cross(direction, side);
  const float alpha2 = std::pow(roughness, 4.0f);
  constexpr uint32_t kSamples = 128;
  Vec3 sum(0);
  float weights = 0;
  for (uint32_t i = 0; i < kSamples; ++i) {
    const float share = Reverse(i), angle = (i + 0.5f) / kSamples * glm::two_pi<float>();
    // Picks the tilt of a tiny facet by the GGX distribution. A share of 0 gives height 1,
    // straight along the direction, and low roughness keeps the others close to it.
    const float height = std::sqrt((1 - share) / (1 + (alpha2 - 1) * share));
    const float out = std::sqrt(1 - height * height);
    const Vec3 half = side * (std::cos(angle) * out) + up * (std::sin(angle) * out) + direction * height;
    // Mirrors the direction at the facet, as if the viewer looked from along the normal.
    const Vec3 from = half * (2 * glm::dot(direction, half)) - direction;
    const float weight = glm::dot(direction, from);
    // Light from behind the surface doesn't count.
    if (weight <= 0) continue;
    sum += Hall(from, roughness * 0.5f) * weight;
    weights += weight;
  }
  return sum / std::max(weights, 1e-4f);
}

}  // namespace

Vec3 DirectionOn(int side, Vec2 place) {
  const float s = place.x, t = place.y;
  // In the order +X, -X, +Y, -Y, +Z, -Z; `side` must be 0 to 5.
  const Vec3 directions[] = {{1, -t, -s}, {-1, -t, s}, {s, 1, t}, {s, -1, -t}, {s, -t, 1}, {-s, -t, -1}};
  return glm::normalize(directions[side]);
}

std::vector<Vec4> PaintSide(int side, int level) {
  const int size = kSize >> level;
  const float roughness = static_cast<float>(level) / (kLevels - 1);
  std::vector<Vec4> pixels(static_cast<size_t>(size) * size);
  for (int y = 0; y < size; ++y) {
    for (int x = 0; x < size; ++x) {
      // Takes the centres of the pixels: at the last level, 2 pixels wide, they lie at -0.5 and
      // 0.5.
      const Vec2 place = (Vec2(x, y) + 0.5f) * (2.0f / size) - 1.0f;
      pixels[static_cast<size_t>(y) * size + x] = Vec4(LightFrom(DirectionOn(side, place), roughness), 1);
    }
  }
  return pixels;
}

}  // namespace engine::studio
