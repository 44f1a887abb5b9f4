#pragma once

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

}  // namespace engine
