#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"
#include "engine/math/Types.h"

namespace engine {

// The sun: shines along its owner's forward direction, everywhere. Of several that are on, the
// brightest counts.
class Light : public Component {
  RECORD(Light);
  const Color& LightColor() const { return color_; }
  void SetLightColor(const Color& color) { color_ = color; }
  float Intensity() const { return intensity_; }
  void SetIntensity(float intensity) { intensity_ = intensity; }
  bool CastsShadows() const { return castsShadows_; }
  void SetCastsShadows(bool on) { castsShadows_ = on; }
  float ShadowStrength() const { return shadowStrength_; }  // 0: none, 1: as dark as the ambient light leaves it
  void SetShadowStrength(float strength) { shadowStrength_ = strength; }
  uint32_t LayerMask() const { return layerMask_; }  // a bit for each layer that it lights
  void SetLayerMask(uint32_t mask) { layerMask_ = mask; }

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  Color color_{1, 0.97f, 0.92f, 1};
  float intensity_ = 1;
  float shadowStrength_ = 1;
  uint32_t layerMask_ = UINT32_MAX;
  bool castsShadows_ = true;
};

}  // namespace engine
