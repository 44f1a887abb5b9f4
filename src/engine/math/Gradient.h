#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Types.h"

namespace engine {

// Authored colours along 0 to 1, blended between the keys.
struct Gradient {
  struct Key {
    float time = 0;
    Color color;
  };
  std::vector<Key> keys;  // by rising time

  Color At(float time) const;  // white without keys
};

// In files: keys parted by ";", each as time and colour: "0 #ff8000; 1 #ff800000".
bool FromText(std::string_view text, Gradient& gradient);
void AppendText(std::string& text, const Gradient& gradient);

}  // namespace engine
