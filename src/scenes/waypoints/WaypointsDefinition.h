#pragma once

#include "scenes/waypoints/Waypoint.h"

namespace brindlow {

// A model's waypoints, as they are saved and sent. Copies are deep.
class WaypointsDefinition {
  RECORD(WaypointsDefinition);

  WaypointsDefinition() = default;
  WaypointsDefinition(const WaypointsDefinition& source);
  WaypointsDefinition(WaypointsDefinition&&) = default;
  WaypointsDefinition& operator=(WaypointsDefinition source);

  void Initialise();  // after reading

  WaypointList Waypoints;
};

}  // namespace brindlow
