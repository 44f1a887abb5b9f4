/*
 * Gives a list of shared pointers the behaviour of a value, so that a stored list and the one
 * being edited can change apart.
 */
#include "scenes/waypoints/WaypointsDefinition.h"

#include "engine/data/Fields.h"

namespace brindlow {

FIELDS(WaypointsDefinition, FIELD(Waypoints))

WaypointsDefinition::WaypointsDefinition(const WaypointsDefinition& source) {
  // Null entries are left out, so a copy may be shorter than its source.
  for (const std::shared_ptr<Waypoint>& waypoint : source.Waypoints)
    if (waypoint) Waypoints.push_back(std::make_shared<Waypoint>(*waypoint));
}

WaypointsDefinition& WaypointsDefinition::operator=(WaypointsDefinition source) {
  // The parameter is already a separate copy, so its pointers can be taken over, even on
  // self-assignment.
  Waypoints = std::move(source.Waypoints);
  return *this;
}

void WaypointsDefinition::Initialise() {
  // Nulls go first, since the loop dereferences each entry.
  std::erase(Waypoints, nullptr);
  for (const std::shared_ptr<Waypoint>& waypoint : Waypoints) waypoint->Initialise();
}

}  // namespace brindlow
