/*
 * Packs a direction into three signed ten-bit parts, x lowest, with the sign above them, and
 * unpacks the three axes.
 */
#include "engine/render/Vertex.h"

namespace engine {

PackedDirection PackDirection(Vec3 direction, float sign) {
  uint32_t bits = sign < 0 ? 2u << 30 : 1u << 30;
  for (int axis = 0; axis < 3; ++axis) {
    const float value = glm::clamp(direction[axis], -1.0f, 1.0f) * 511;
    // The cast cuts towards zero, hence the half: -0.5 becomes -255.5, then -256, which the mask
    // keeps as 768.
    bits |= (static_cast<uint32_t>(static_cast<int>(value < 0 ? value - 0.5f : value + 0.5f)) & 1023) << axis * 10;
  }
  return {bits};
}

Vec3 UnpackDirection(PackedDirection packed) {
  const auto axis = [&](int shift) {
    // Brings the part's own sign bit to the top, so that shifting back extends it: 768 is -256
    // again.
    const int value = static_cast<int32_t>(packed.bits << (22 - shift)) >> 22;
    return std::max(static_cast<float>(value) / 511, -1.0f);
  };
  return {axis(0), axis(10), axis(20)};
}

}  // namespace engine
