/*
 * Evaluates a cubic Bézier curve at a parameter, and estimates its length from points found that
 * way.
 */
#include "input/pointer/BezierCurveData.h"

namespace brindlow {

using engine::Vec3;

Vec3 BezierCurveData::GetPoint(float t) const {
  const float s = 1 - t;
  // The weights add up to 1; at t = 0.5 they are 1/8, 3/8, 3/8 and 1/8.
  return s * s * s * points[0] + 3 * s * s * t * points[1] + 3 * s * t * t * points[2] + t * t * t * points[3];
}

float BezierCurveData::GetApproximateLength(int granularity) const {
  float length = 0;
  Vec3 last = points[0];
  for (int i = 1; i <= granularity; ++i) {
    const Vec3 next = GetPoint(static_cast<float>(i) / static_cast<float>(granularity));
    length += glm::length(next - last);
    last = next;
  }
  return length;
}

}  // namespace brindlow
