/*
 * Ties a marker to a panorama's point: waypoint and marker refer to each other, and the minimap
 * element gets the point's tooltip and action.
 */
#include "experiences/panoramas/PanoramicWaypointIndicator.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "experiences/panoramas/PanoramicManager.h"
#include "scenes/minimap/MinimapElement.h"

namespace brindlow {

COMPONENT(PanoramicWaypointIndicator, BASE(WaypointIndicator))

void PanoramicWaypointIndicator::SetWaypointDefinition(std::shared_ptr<Waypoint> waypoint) {
  if (!waypoint || !waypoint->IsPanoramaPoint())
    return engine::Log::Error(
        "In PanoramicWaypointIndicator SetWaypointDefinition, normal Waypoint was passed as argument.");
  waypoint_ = waypoint;
  waypoint->LinkedIndicator = this;
  ShowWaypoint(true);
  if (minimapElement_) {
    minimapElement_->SetElementTooltip("Panoramic Waypoint", waypoint->Name);
    // The action shares ownership of the waypoint, so it stays valid until clicked. The manager is
    // looked up at the click, as it may be gone by then.
    minimapElement_->SetOnSelectedAction([waypoint] {
      if (PanoramicManager::Instance) PanoramicManager::Instance->DisplayWaypoint(*waypoint);
    });
  }
  Owner().SetActive(true);
}

}  // namespace brindlow
