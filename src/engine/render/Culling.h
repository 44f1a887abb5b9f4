#pragma once

#include <cstdint>
#include <vector>

#include "engine/math/Types.h"

namespace engine {

// Bounding spheres and layer masks of many parts, in an array for each value so that SIMD tests four at a time.
struct CullData {
  std::vector<float> x, y, z, radius, minimumSize;
  std::vector<uint32_t> layers;        // the part's layer as a bit; 0: switched off
  std::vector<uint32_t> shadowLayers;  // the same for the shadows it casts

  size_t Size() const { return x.size(); }
  void Add();
  void RemoveBySwap(size_t index);
};

// The view frustum of a picture and what else limits its content.
struct ViewVolume {
  Vec4 planes[2][6];  // pointing inwards; a second set for a second eye
  int sets = 1;
  Vec3 eye{0};
  Vec3 forward = kForward;
  float sizeScale = 0;          // radius / distance * sizeScale: a part's height as a fraction of the picture's
  bool isOrthographic = false;  // distance does not matter
  float minimumSize = 0;
  uint32_t layers = UINT32_MAX;

  void SetPlanes(int set, const Mat4& viewProjection);  // depth from 1 (near) to 0 (far)
};

// Writes the numbers of the parts that can be seen to `visible`, which has room for all and four more,
// and returns how many there are.
size_t FindVisible(const CullData& parts, const ViewVolume& view, uint32_t* visible);
size_t FindShadowCasters(const CullData& parts, const ViewVolume& view, uint32_t* visible);

}  // namespace engine
