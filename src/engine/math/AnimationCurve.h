#pragma once

#include <vector>

namespace engine {

// An authored curve: smooth through its keys, level before the first and after the last.
struct AnimationCurve {
  struct Key {
    float time = 0;
    float value = 0;
    float in = 0;  // slope before and after the key; an infinite one holds the value up to the next key
    float out = 0;
  };
  std::vector<Key> keys;  // by rising time

  static AnimationCurve Line(float fromTime, float fromValue, float toTime, float toValue);
  float At(float time) const;  // 0 without keys
};

}  // namespace engine
