#pragma once

#include "engine/math/Types.h"

namespace brindlow {

// A curve from the first point to the last, drawn towards the two between.
struct BezierCurveData {
  engine::Vec3 points[4]{};

  engine::Vec3 GetPoint(float t) const;  // 0..1
  float GetApproximateLength(int granularity) const;
};

}  // namespace brindlow
