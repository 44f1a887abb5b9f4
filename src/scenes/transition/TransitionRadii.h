#pragma once

#include <algorithm>
#include <string>

#include "engine/data/Text.h"

namespace brindlow {

// The two spheres' radii as sliders set them, in metres. One that passes the other takes it along.
struct TransitionRadii {
  static constexpr float SLIDER_INCREMENT = 10;  // slider steps per metre

  void SetInner(float sliderValue) {
    inner = sliderValue / SLIDER_INCREMENT;
    outer = std::max(outer, inner);
  }
  void SetOuter(float sliderValue) {
    outer = sliderValue / SLIDER_INCREMENT;
    inner = std::min(inner, outer);
  }
  static std::string RadiusToString(float metres) { return engine::GroupedNumber(metres, 1); }

  float inner = 10, outer = 20;
};

}  // namespace brindlow
