#include "engine/render/Lighting.h"

#include <algorithm>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/render/FrameData.h"
#include "engine/render/Light.h"
#include "engine/render/RenderScene.h"
#include "engine/render/Surroundings.h"

namespace engine {

namespace {

// In stops: how much more ambient light an upward face gets than a side, and the sunny side than those beside it.
constexpr float kFillFromAbove = 0.88f, kFillFromTheSun = 0.7f;
// The light on an upward face in the sun that the tone curve can still tell from white.
constexpr float kBrightestLight = 1.2f;

// Along the world's axis that is nearest to the sun. Most faces of CAD models lie along the axes, so a box's top,
// front, sides, back and underside get five distinct levels, in an order that the sun only widens.
Vec3 Fill(Vec3 toSun) {
  const bool isAlongX = std::abs(toSun.x) > std::abs(toSun.z);
  const Vec3 sunnySide = isAlongX ? kRight * glm::sign(toSun.x) : (toSun.z > 0 ? kForward : -kForward);
  return kUp * kFillFromAbove + sunnySide * kFillFromTheSun;
}

void DescribeAmbient(FrameData& frame, const Surroundings& surroundings) {
  const auto light = [&](const Color& color) { return Vec4(ToLight(color) * surroundings.ambientIntensity, 0); };
  if (surroundings.ambient == Surroundings::Ambient::Flat) {  // one colour, graded as the default three are
    frame.ambientHorizon = light(surroundings.ambientSky);
    frame.ambientSky = frame.ambientHorizon * 1.28f;
    frame.ambientGround = frame.ambientHorizon * 0.44f;
  } else {
    frame.ambientSky = light(surroundings.ambientSky);
    frame.ambientHorizon = light(surroundings.ambientHorizon);
    frame.ambientGround = light(surroundings.ambientGround);
  }
}

// Dims a scene whose light would burn white parts out; never brightens one.
float Exposure(const FrameData& frame) {
  const Vec4 top = frame.ambientSky * std::exp2(frame.fill.y) + frame.sunLight * std::max(frame.sunDirection.y, 0.0f);
  return kBrightestLight / std::max({top.r, top.g, top.b, kBrightestLight});
}

FrameData::Lamp LampOf(const Light& light, float exposure) {
  constexpr float kNoCone = -2;
  const float range = std::max(light.Range(), 1e-3f);
  const float cone = std::cos(glm::radians(glm::clamp(light.SpotAngle(), 1.0f, 179.0f)) / 2);
  return {.position = Vec4(light.Owner().Position(), light.Type() == LightType::Directional ? 0 : 1 / (range * range)),
          .direction = Vec4(-light.Owner().Forward(), light.Type() == LightType::Spot ? cone : kNoCone),
          .light = ToLight(light.LightColor()) * light.Intensity() * exposure,
          .layers = light.LayerMask()};
}

void DescribeLamps(FrameData& frame, const RenderScene& scene, const Light* sun, Vec3 eye, float exposure) {
  std::vector<std::pair<float, const Light*>> byDistance;
  for (const Light* light : scene.lights) {
    if (light == sun) continue;
    const bool isEverywhere = light->Type() == LightType::Directional;
    byDistance.emplace_back(isEverywhere ? 0 : glm::distance(light->Owner().Position(), eye), light);
  }
  std::ranges::sort(byDistance);
  frame.lampCount = std::min(static_cast<uint32_t>(byDistance.size()), FrameData::kMostLamps);
  for (uint32_t i = 0; i < frame.lampCount; ++i) frame.lamps[i] = LampOf(*byDistance[i].second, exposure);
}

}  // namespace

const Light* FindSun(const RenderScene& scene) {
  const Light* brightest = nullptr;
  for (const Light* light : scene.lights)
    if (light->Type() == LightType::Directional && (!brightest || light->Intensity() > brightest->Intensity()))
      brightest = light;
  return brightest;
}

void DescribeLighting(FrameData& frame, const RenderScene& scene, const Surroundings& surroundings, Vec3 eye) {
  const Light* sun = FindSun(scene);
  if (sun) {
    frame.sunDirection = Vec4(-sun->Owner().Forward(), 0);
    frame.sunLight = Vec4(ToLight(sun->LightColor()) * sun->Intensity(), 0);
    frame.sunLayers = sun->LayerMask();
  }
  DescribeAmbient(frame, surroundings);
  frame.fill = Vec4(Fill(Vec3(frame.sunDirection)), 0);
  const float exposure = Exposure(frame);
  for (Vec4* light : {&frame.sunLight, &frame.ambientSky, &frame.ambientHorizon, &frame.ambientGround})
    *light *= exposure;
  DescribeLamps(frame, scene, sun, eye, exposure);
}

}  // namespace engine
