#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/data/Record.h"
#include "engine/devices/RoomPlane.h"

namespace engine {

ENUM_NAMES(PlaneClassification, Other, Wall, Floor, Ceiling, Table)

// On the object that stands for a plane of the real room; see PlaneManager.
class DetectedPlane : public Component {
  RECORD(DetectedPlane);

 public:
  Event<> BoundaryChanged;  // its size

  const RoomPlane& Plane() const { return plane_; }
  void SetPlane(const RoomPlane& plane);  // also places the object

 private:
  RoomPlane plane_;
};

}  // namespace engine
