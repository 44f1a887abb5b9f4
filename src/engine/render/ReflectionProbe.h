#pragma once

#include "engine/core/Component.h"
#include "engine/core/Layers.h"
#include "engine/data/Record.h"

namespace engine {

// A place from which the surroundings are captured for shiny surfaces to reflect. Of several, the one that was
// switched on last serves the whole scene.
class ReflectionProbe : public Component {
  RECORD(ReflectionProbe);
  int Resolution() const { return resolution_; }  // of a cube face, in pixels
  float Intensity() const { return intensity_; }
  engine::LayerMask LayerMask() const { return layerMask_; }  // what it captures

  // The surroundings have changed: captures them again before the next frame is drawn.
  void RequestRender() { isRenderRequested_ = true; }
  bool TakeRenderRequest() { return std::exchange(isRenderRequested_, false); }

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  int resolution_ = 128;
  float intensity_ = 1;
  engine::LayerMask layerMask_;
  bool isRenderRequested_ = true;
};

}  // namespace engine
