#pragma once

namespace brindlow {

// What a point to go to means: where the eyes or where the feet are to be.
enum class PlayerPositioningType { HeadPosition, FeetPosition };

}  // namespace brindlow
