/*
 * Lays out the constants of a frame in blocks of 16 bytes, so that C++ and the shader find each
 * value at the same offset.
 */
#pragma once

#include <cstdint>

#include "engine/math/Types.h"

namespace engine {

// What holds for all pictures of a frame, as common.glsl reads it.
struct FrameData {
  struct Lamp {
    Vec4 position{0};
    Vec4 direction{0};
    // The three floats and `layers` share one block of 16 bytes.
    Vec3 light{0};
    uint32_t layers = 0;
  };
  static constexpr uint32_t kMostLamps = 8;

  Vec4 sunDirection{0, 1, 0, 0};
  Vec4 sunLight{0};
  Vec4 ambientSky{0}, ambientHorizon{0}, ambientGround{0};
  Vec4 fill{0};
  Vec4 reflection{0};
  Mat4 shadowMaps[2] = {Mat4(1), Mat4(1)};
  Vec4 shadowReach{1};
  Vec4 sectionCentre{0};
  Vec4 sectionDirections[3] = {};
  Vec4 sectionScale{0};
  Vec4 sectionPoint{0};
  Vec4 sectionPlane{0};
  uint32_t sectionOn[4] = {};
  Vec4 time{0};
  uint32_t sunLayers = 0;
  uint32_t lampCount = 0;
  // Fills the block begun by the two counts, so `lamps` starts on a multiple of 16.
  uint32_t padding[2] = {};
  Lamp lamps[kMostLamps];
};
static_assert(sizeof(FrameData::Lamp) == 48);

}  // namespace engine
