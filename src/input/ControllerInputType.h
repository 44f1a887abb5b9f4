#pragma once

#include "engine/data/Record.h"
#include "engine/devices/XrDevice.h"

namespace brindlow {

// What an input of a controller stands for.
enum class ControllerInputType {
  Unknown,
  Position,
  Rotation,
  Thumbstick,
  ThumbstickPress,
  ThumbstickTouch,
  Trigger,
  Grip,
  MenuButton,
  RotateButton,
};

enum class ControllerHandedness { Unknown, Left, Right };
ENUM_NAMES(ControllerHandedness, Unknown, Left, Right)

// The primary controller points, the secondary one holds the menu.
enum class ControllerPriority { Unknown, Primary, Secondary };
ENUM_NAMES(ControllerPriority, Unknown, Primary, Secondary)

inline engine::Hand HandOf(ControllerHandedness handedness) {
  return handedness == ControllerHandedness::Left ? engine::Hand::Left : engine::Hand::Right;
}

}  // namespace brindlow
