#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "engine/math/Types.h"

namespace brindlow {

class WaypointIdentifierRow;
class WaypointIndicator;

// Whether the user's head or their feet arrive at the position. Undefined becomes FeetPosition when it is read.
enum class WaypointType { ViewPosition, FeetPosition, Undefined };
ENUM_NAMES(WaypointType, ViewPosition, FeetPosition, Undefined)

// A named place to jump to. Its position is local to the "Waypoints Parent", which moves and scales with the layout.
class Waypoint {
  RECORD(Waypoint);

  Waypoint() = default;
  Waypoint(const Waypoint& source);  // the stored fields, without the links
  Waypoint(std::string name, std::string description, WaypointType type, engine::Vec3 position, float rotation);
  Waypoint& operator=(const Waypoint&) = default;
  virtual ~Waypoint() = default;

  void Initialise();  // after reading: parses Position and settles Type
  void SetPosition(engine::Vec3 position);
  // A point of a panorama is opened by IWaypointSource, and a jump to it keeps the user's facing.
  virtual bool IsPanoramaPoint() const { return false; }

  std::string Name, Description;
  WaypointType Type = WaypointType::Undefined;
  std::string Position;    // "1,0.5,-2"
  float ViewRotation = 0;  // degrees about the vertical axis

  // Not stored.
  engine::Vec3 WaypointPosition{0};
  engine::Ref<WaypointIndicator> LinkedIndicator;
  engine::Ref<WaypointIdentifierRow> LinkedRow;
};

using WaypointList = std::vector<std::shared_ptr<Waypoint>>;

}  // namespace brindlow
