#pragma once

namespace brindlow {

// The channels of a session, one for each feature whose edits are shared.
enum class NetworkedActionType {
  None = 0,
  Visualization = 1,
  Layout = 2,
  Snapshot = 3,
  Animation = 4,
  Measurement = 5,
  HideShow = 6,
  Manipulation = 7,
  SwapMaterial = 8,
  Waypoints = 9,
  SwapComponent = 10,
  ProductStructure = 11,
  Undo = 50,
};

}  // namespace brindlow
