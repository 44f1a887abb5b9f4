#pragma once

#include <algorithm>

#include "engine/math/Math.h"

namespace brindlow {

// How large a manipulation box and its handles are, in the units of the box's own frame.
struct BoxSizes {
  static constexpr float kLeastSize = 0.2f;  // metres

  engine::Vec3 extents;      // half the size of the box, with its padding
  float defaultSize;         // of a handle: 5 cm on the smallest box, up to a metre on a large one
  engine::Vec3 controlSize;  // of a handle that is stretched with the box

  // `metresPerUnit`: of that frame, with the scene at full scale.
  BoxSizes(engine::Vec3 bounds, float padding, float metresPerUnit) {
    const engine::Vec3 padded = bounds + padding / metresPerUnit;
    const float thinnest = std::min({padded.x, padded.y, padded.z});
    const float metres = engine::Lerp(0.05f, 1.0f, (thinnest * metresPerUnit - kLeastSize - padding) / 5);
    defaultSize = thinnest > 1 ? metres / metresPerUnit : thinnest / 4;
    extents = padded / 2.0f;
    controlSize = padded * (defaultSize / thinnest);
  }
};

}  // namespace brindlow
