/*
 * Blends between the two keys around a time, found by binary search, and holds the first and last
 * colours beyond the ends of the keys.
 */
#include "engine/math/Gradient.h"

#include "engine/math/Math.h"

namespace engine {

Color Gradient::At(float time) const {
  if (keys.empty()) return {};
  const auto next =
      std::upper_bound(keys.begin(), keys.end(), time, [](float t, const Key& key) { return t < key.time; });
  if (next == keys.begin()) return keys.front().color;
  if (next == keys.end()) return keys.back().color;
  const Key& before = *(next - 1);
  return Lerp(before.color, next->color, InverseLerp(before.time, next->time, time));
}

}  // namespace engine
