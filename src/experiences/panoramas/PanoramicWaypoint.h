#pragma once

#include "experiences/panoramas/PanoramicPoint.h"
#include "scenes/waypoints/Waypoint.h"

namespace brindlow {

// A point of a panorama in the waypoints' list, on the minimap and as a marker.
class PanoramicWaypoint : public Waypoint {
 public:
  explicit PanoramicWaypoint(PanoramicPoint point)
      : Waypoint(point.Name, std::filesystem::path(point.FilePath).stem(), WaypointType::FeetPosition, point.Position,
                 0),
        Point(std::move(point)) {}
  bool IsPanoramaPoint() const override { return true; }

  const PanoramicPoint Point;
};

}  // namespace brindlow
