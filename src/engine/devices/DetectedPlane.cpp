/*
 * Keeps an object on its room plane; BoundaryChanged comes only for a new size, once pose and
 * plane are stored.
 */
#include "engine/devices/DetectedPlane.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"

namespace engine {

COMPONENT(DetectedPlane)

void DetectedPlane::SetPlane(const RoomPlane& plane) {
  Owner().SetLocalPose(plane.position, plane.rotation);
  if (std::exchange(plane_, plane).size != plane.size) BoundaryChanged();
}

}  // namespace engine
