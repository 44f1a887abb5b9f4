#pragma once

#include <cstdint>

#include "engine/math/Types.h"

namespace engine {

// A colour in four bytes, with the same meaning as Color: values as on screen, not premultiplied.
struct Color32 {
  uint8_t r = 255, g = 255, b = 255, a = 255;
  friend bool operator==(const Color32&, const Color32&) = default;
};

inline Color32 ToColor32(const Color& color) {
  auto byte = [](float value) { return static_cast<uint8_t>(glm::clamp(value, 0.0f, 1.0f) * 255 + 0.5f); };
  return {byte(color.r), byte(color.g), byte(color.b), byte(color.a)};
}

inline Color ToColor(Color32 color) {
  return {color.r / 255.0f, color.g / 255.0f, color.b / 255.0f, color.a / 255.0f};
}

}  // namespace engine
