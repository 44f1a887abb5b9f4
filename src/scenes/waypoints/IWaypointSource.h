#pragma once

#include "engine/core/Ref.h"

namespace brindlow {

class Waypoint;

// An open panorama, whose points are shown in place of the model's waypoints.
class IWaypointSource {
 public:
  static inline engine::Ref<IWaypointSource> Instance;
  virtual ~IWaypointSource() = default;

  // Hands the points to WaypointsManager::SetOverrideWaypoints and calls its ProcessWaypoints.
  virtual void ConvertToWaypoints() = 0;
  // The user chose one of those points in the list.
  virtual void DisplayWaypoint(const Waypoint& point) = 0;
};

}  // namespace brindlow
