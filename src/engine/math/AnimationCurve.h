#pragma once

#include <string>
#include <string_view>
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

// In files: keys parted by ";", each as time, value and the slopes before and after it. With one slope
// it is smooth there; without any, as smooth as its neighbours let it: "0 0; 0.5 1; 1 0".
bool FromText(std::string_view text, AnimationCurve& curve);
void AppendText(std::string& text, const AnimationCurve& curve);

}  // namespace engine
