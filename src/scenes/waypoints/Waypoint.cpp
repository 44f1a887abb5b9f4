/*
 * Holds a waypoint's position twice, as stored text and as a parsed vector, and keeps the two in
 * step. The constructors that take arguments end in Initialise; a waypoint filled by reading needs
 * that call made separately.
 */
#include "scenes/waypoints/Waypoint.h"

#include "engine/data/Fields.h"
#include "engine/math/IsFinite.h"
#include "shell/StringExtensions.h"
#include "shell/VectorExtensions.h"

namespace brindlow {

FIELDS(Waypoint, FIELD(Name), FIELD(Description), FIELD(Type), FIELD(Position), FIELD(ViewRotation))

Waypoint::Waypoint(const Waypoint& source)
    : Name(source.Name),
      Description(source.Description),
      Type(source.Type),
      Position(source.Position),
      ViewRotation(source.ViewRotation) {
  Initialise();
}

Waypoint::Waypoint(std::string name, std::string description, WaypointType type, engine::Vec3 position, float rotation)
    : Name(std::move(name)),
      Description(std::move(description)),
      Type(type),
      Position(VectorExtensions::ToFullString(position)),
      ViewRotation(rotation) {
  Initialise();
}

void Waypoint::Initialise() {
  // "1,0.5,-2" becomes the vector (1, 0.5, -2).
  WaypointPosition = StringExtensions::ToVector3(Position);
  if (Type == WaypointType::Undefined) Type = WaypointType::FeetPosition;
  // Files and peers may write NaN or INF, which would send the user nowhere.
  if (!engine::IsFinite(WaypointPosition)) WaypointPosition = engine::Vec3(0);
  if (!std::isfinite(ViewRotation)) ViewRotation = 0;
}

void Waypoint::SetPosition(engine::Vec3 position) {
  WaypointPosition = position;
  // The text must follow the vector, because copying a waypoint parses Position again and a change
  // to the vector alone would be lost.
  Position = VectorExtensions::ToFullString(position);
}

}  // namespace brindlow
