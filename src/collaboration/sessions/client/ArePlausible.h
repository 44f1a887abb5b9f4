#pragma once

#include <concepts>

#include "engine/math/Math.h"

namespace brindlow {

// Poses come from other people's programs. One NaN would stay in a smoothing spring for good.
bool ArePlausible(std::same_as<engine::Vec3> auto... vectors) {
  constexpr float kLimit = 1e7f;
  return (glm::all(glm::lessThan(glm::abs(vectors), engine::Vec3(kLimit))) && ...);
}

}  // namespace brindlow
