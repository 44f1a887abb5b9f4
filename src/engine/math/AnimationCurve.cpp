/*
 * Evaluates authored curves as cubic Hermite pieces between neighbouring keys; a straight line is
 * two keys that share its slope.
 */
#include "engine/math/AnimationCurve.h"

namespace engine {

AnimationCurve AnimationCurve::Line(float fromTime, float fromValue, float toTime, float toValue) {
  const float slope = toTime == fromTime ? 0 : (toValue - fromValue) / (toTime - fromTime);
  return {{{fromTime, fromValue, slope, slope}, {toTime, toValue, slope, slope}}};
}

float AnimationCurve::At(float time) const {
  if (keys.empty()) return 0;
  const auto next =
      std::upper_bound(keys.begin(), keys.end(), time, [](float t, const Key& key) { return t < key.time; });
  if (next == keys.begin()) return keys.front().value;
  if (next == keys.end()) return keys.back().value;
  const Key& a = *(next - 1);
  const Key& b = *next;
  // An infinite slope makes a step; it has to leave here, before the polynomial turns it into
  // infinity or NaN.
  if (std::isinf(a.out) || std::isinf(b.in)) return a.value;

  // Above 0, as a.time <= time < b.time. Slopes are per unit of time, so span scales them to t.
  const float span = b.time - a.time;
  const float t = (time - a.time) / span;
  const float t2 = t * t, t3 = t2 * t;
  return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * span * a.out + (3 * t2 - 2 * t3) * b.value +
         (t3 - t2) * span * b.in;
}

}  // namespace engine
