#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"
#include "engine/math/Types.h"

namespace engine {

enum class LightType { Directional, Point, Spot };
ENUM_NAMES(LightType, Directional, Point, Spot)
enum class LightShadows { None, Hard, Soft };
ENUM_NAMES(LightShadows, None, Hard, Soft)
enum class ShadowResolution { Low, Medium, High };  // half, once and twice QualitySettings::shadowMapSize
ENUM_NAMES(ShadowResolution, Low, Medium, High)

// Directional and spot lights shine along their owner's forward direction. The brightest directional light is the sun
// and alone casts shadows; of the others, the eight nearest to the viewer are drawn.
class Light : public Component {
  RECORD(Light);
  LightType Type() const { return type_; }
  void SetType(LightType type) { type_ = type; }
  const Color& LightColor() const { return color_; }
  float Intensity() const { return intensity_; }  // of point and spot lights: at a distance of one metre
  void SetIntensity(float intensity) { intensity_ = intensity; }
  float Range() const { return range_; }  // metres at which a point or spot light has faded out
  void SetRange(float range) { range_ = range; }
  float SpotAngle() const { return spotAngle_; }  // of the whole cone, in degrees
  LightShadows Shadows() const { return shadows_; }
  void SetShadows(LightShadows shadows) { shadows_ = shadows; }
  engine::ShadowResolution ShadowResolution() const { return shadowResolution_; }
  void SetShadowResolution(engine::ShadowResolution resolution) { shadowResolution_ = resolution; }
  float ShadowStrength() const { return shadowStrength_; }  // 0: none, 1: as dark as the ambient light leaves it
  uint32_t LayerMask() const { return layerMask_; }  // a bit for each layer that it lights
  void SetLayerMask(uint32_t mask) { layerMask_ = mask; }

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  LightType type_ = LightType::Directional;
  Color color_{1, 0.97f, 0.92f, 1};
  float intensity_ = 0.6f;
  float range_ = 10;
  float spotAngle_ = 60;
  LightShadows shadows_ = LightShadows::Soft;
  engine::ShadowResolution shadowResolution_ = engine::ShadowResolution::Medium;
  float shadowStrength_ = 1;
  uint32_t layerMask_ = UINT32_MAX;
};

}  // namespace engine
