#pragma once

#include "scenes/waypoints/WaypointIndicator.h"

namespace brindlow {

// The marker of a panorama's point. Choosing it on the minimap shows that point.
class PanoramicWaypointIndicator : public WaypointIndicator {
  RECORD(PanoramicWaypointIndicator);
  void SetWaypointDefinition(std::shared_ptr<Waypoint> waypoint) override;  // takes only a PanoramicWaypoint
};

}  // namespace brindlow
