#pragma once

#include "engine/math/Types.h"

namespace brindlow {

// A cubic Bézier curve. The two points in the middle are its control points.
struct BezierCurveData {
  engine::Vec3 points[4]{};

  engine::Vec3 GetPoint(float t) const;  // 0..1

  // No caller yet.
  float GetApproximateLength(int granularity) const;
};

}  // namespace brindlow
