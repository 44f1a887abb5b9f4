/*
 * Turns the six sides of a cube map into one panorama, and gives the camera's turn for each side.
 * ToEquirectangular makes four directions per pixel from tables of sines and cosines, lets Project
 * pick the side and SampleBilinear read it, and averages the results. Project, TurnOf and the
 * order of `sides` must agree, or a side would appear in the wrong place.
 */
#include "engine/render/CubeMap.h"

#include <glm/gtc/constants.hpp>

#include "engine/core/Tasks.h"

namespace engine {
namespace {

constexpr int kThreads = 3;  // leaves cores for the frames

struct SidePoint {
  int side;
  Vec3 local;  // the direction as that side's camera sees it
};

// The largest component picks the side and becomes local.z, so dividing by it later keeps both
// slopes between -1 and 1. On a tie y wins over x, and x over z.
SidePoint Project(Vec3 d) {
  const Vec3 size = glm::abs(d);
  if (size.y >= size.x && size.y >= size.z)
    return d.y > 0 ? SidePoint{4, {d.x, -d.z, d.y}} : SidePoint{5, {d.x, d.z, -d.y}};
  if (size.x >= size.z) return d.x > 0 ? SidePoint{1, {-d.z, d.y, d.x}} : SidePoint{3, {d.z, d.y, -d.x}};
  return d.z > 0 ? SidePoint{0, d} : SidePoint{2, {-d.x, d.y, -d.z}};
}

Vec4 SampleBilinear(const Image& side, Vec3 local) {
  const int last = side.Width() - 1;
  const Vec2 slopes = Vec2(local.x, -local.y) / local.z;
  // Sides are taken as square. A slope of 0 on a side 4 pixels wide gives 1 * 2 - 0.5 = 1.5,
  // halfway between pixels 1 and 2. At the rim the clamp repeats the last pixel; it does not blend
  // with the next side.
  const Vec2 place = glm::clamp((slopes + 1.0f) * (side.Width() * 0.5f) - 0.5f, 0.0f, static_cast<float>(last));
  const Int2 low(place), high = glm::min(low + 1, last);
  const Vec2 part = place - Vec2(low);
  const auto at = [&](int x, int y) {
    const Color32 pixel = side.At(x, y);
    return Vec4(pixel.r, pixel.g, pixel.b, pixel.a);
  };
  return glm::mix(glm::mix(at(low.x, low.y), at(high.x, low.y), part.x),
                  glm::mix(at(low.x, high.y), at(high.x, high.y), part.x), part.y);
}

// Sine and cosine of `count` angles spread evenly over a range around 0.
std::vector<Vec2> AnglesOver(float range, int count) {
  std::vector<Vec2> angles(count);
  for (int i = 0; i < count; ++i) {
    const float angle = ((i + 0.5f) / count - 0.5f) * range;
    angles[i] = {std::sin(angle), std::cos(angle)};
  }
  return angles;
}

}  // namespace

Quat CubeMap::TurnOf(int side) {
  const float quarter = glm::half_pi<float>();
  return side < 4 ? glm::angleAxis(quarter * side, kUp) : glm::angleAxis(side == 4 ? -quarter : quarter, kRight);
}

Image CubeMap::ToEquirectangular(Int2 size) const {
  if (std::any_of(sides.begin(), sides.end(), std::mem_fn(&Image::IsEmpty))) return {};
  const std::vector<Vec2> longitudes = AnglesOver(glm::two_pi<float>(), size.x * 2);
  // The negative range makes row 0 look up: four angles would be 67.5, 22.5, -22.5 and -67.5
  // degrees.
  const std::vector<Vec2> latitudes = AnglesOver(-glm::pi<float>(), size.y * 2);
  Image panorama(size.x, size.y);
  ParallelFor(size.y, size.y / kThreads + 1, [&](size_t y) {
    for (int x = 0; x < size.x; ++x) {
      Vec4 sum(0);
      for (int sample = 0; sample < 4; ++sample) {
        const Vec2 around = longitudes[x * 2 + sample % 2], up = latitudes[y * 2 + sample / 2];
        const SidePoint point = Project({around.x * up.y, up.x, around.y * up.y});
        sum += SampleBilinear(sides[point.side], point.local);
      }
      // Conversion to bytes cuts off the fraction, so the added 0.5 rounds.
      const glm::u8vec4 mean(sum * 0.25f + 0.5f);
      panorama.At(x, static_cast<int>(y)) = {mean.r, mean.g, mean.b, mean.a};
    }
  });
  return panorama;
}

}  // namespace engine
