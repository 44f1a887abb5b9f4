#pragma once

#include "engine/data/Record.h"

namespace brindlow {

// The kinds of annotation shapes, and the setting that each kind has.
enum class ShapeType { Arrow = 1, Hand = 2, Symbol = 4, Area = 8 };
ENUM_NAMES(ShapeType, Arrow, Hand, Symbol, Area)

enum class ShapeAnimationType { None, Bobbing, Rotating, BobbingAndRotating, Blipping };
ENUM_NAMES(ShapeAnimationType, None, Bobbing, Rotating, BobbingAndRotating, Blipping)

enum class ArrowCurvature { Straight, Left, Right };
ENUM_NAMES(ArrowCurvature, Straight, Left, Right)

enum class HandType { OpenHand, Grabbing, Pointing };
ENUM_NAMES(HandType, OpenHand, Grabbing, Pointing)

}  // namespace brindlow
