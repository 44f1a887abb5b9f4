#pragma once

#include "engine/data/Record.h"

namespace brindlow {

// Families of headsets. The numbers go over the network and into recordings.
enum class DevicePlatform {
  None,
  Desktop,
  Vive,
  Oculus,
  WindowsMR,
  Index,
  HoloLens,
  HoloLens2,
  MagicLeap,
  HTCFocus3,
};
ENUM_NAMES(DevicePlatform, None, Desktop, Vive, Oculus, WindowsMR, Index, HoloLens, HoloLens2, MagicLeap, HTCFocus3)

}  // namespace brindlow
