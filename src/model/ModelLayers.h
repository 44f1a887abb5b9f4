#pragma once

#include "engine/core/Layers.h"

namespace brindlow {

// Whether meshes of models lie there: placed, or hidden until they are.
constexpr bool IsModelLayer(int layer) {
  return layer == engine::kCadModelLayer || layer == engine::kHiddenLayer;
}

}  // namespace brindlow
