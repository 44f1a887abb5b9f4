#pragma once

#include "engine/core/Layers.h"

namespace brindlow {

// Room transition's trigger volumes have layers of their own, so that they touch no other feature's.
inline constexpr int kTransitionCellLayer = engine::LayerNumber("TransitionCell");
inline constexpr int kInnerSphereLayer = engine::LayerNumber("UserInner");
inline constexpr int kOuterSphereLayer = engine::LayerNumber("UserSurrounds");
static_assert(kTransitionCellLayer >= 0 && kInnerSphereLayer >= 0 && kOuterSphereLayer >= 0);

}  // namespace brindlow
