#pragma once

#include "engine/math/Types.h"

// The steps in which things are moved in a layout. All lengths are in the world, so on the table top a step is a tenth
// of the one that the user has chosen.
namespace brindlow::MoveSteps {

float Current();  // 0: things move freely

// The nearest point of the layout's grid. With a step of 0, the position itself.
engine::Vec3 OnGrid(engine::Vec3 position, float step);

}  // namespace brindlow::MoveSteps
