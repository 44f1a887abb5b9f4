/*
 * Shows one waypoint as a row of the list and passes what the user presses on to WaypointsManager
 * or, for a panorama point, to the panorama's source. SetLinkedDefinition has to come before
 * UpdateVisuals and the button handlers, which use the waypoint without a null check.
 */
#include "scenes/waypoints/WaypointIdentifierRow.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/ui/UiText.h"
#include "scenes/waypoints/IWaypointSource.h"
#include "scenes/waypoints/WaypointsManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(WaypointIdentifierRow, FIELD(nameText_).Required(), FIELD(descriptionText_).Required(),
          FIELD(editButtons_).Required(), METHOD(OnRowSelected), METHOD(OnEditButtonPressed),
          METHOD(OnDeleteButtonPressed))

void WaypointIdentifierRow::SetLinkedDefinition(std::shared_ptr<Waypoint> waypoint) {
  waypoint_ = std::move(waypoint);
  // The waypoint points back at its row, so that the manager can refresh this one row after an
  // edit instead of rebuilding the list.
  waypoint_->LinkedRow = this;
  UpdateVisuals();
  SetAuthoringModeState(WaypointsManager::Instance->CanEdit());
}

void WaypointIdentifierRow::UpdateVisuals() {
  Owner().SetName("WaypointRow " + waypoint_->Name);
  nameText_->SetText(waypoint_->Name);
  descriptionText_->SetText(waypoint_->Description);
  // An empty description switches its whole object off, not just its text.
  descriptionText_->Owner().SetActive(!waypoint_->Description.empty());
}

void WaypointIdentifierRow::SetAuthoringModeState(bool isAuthoring) {
  editButtons_->SetActive(isAuthoring);
}

void WaypointIdentifierRow::OnRowSelected() {
  Log::Warning("Got that WaypointIdentifierRow was selected, linked Point name = {}", waypoint_->Name);
  // Panorama points go to the source of the panorama, and nothing happens when there is none;
  // other points teleport the user.
  if (!waypoint_->IsPanoramaPoint()) return WaypointsManager::Instance->TeleportToWaypoint(*waypoint_);
  if (IWaypointSource* panorama = IWaypointSource::Instance) panorama->DisplayWaypoint(*waypoint_);
}

void WaypointIdentifierRow::OnEditButtonPressed() {
  Log::Info("Got that Edit Button was pressed for Waypoint name = {}", waypoint_->Name);
  WaypointsManager::Instance->EditWaypoint(waypoint_);
}

void WaypointIdentifierRow::OnDeleteButtonPressed() {
  Log::Info("Got that Delete Button was pressed for Waypoint name = {}", waypoint_->Name);
  WaypointsManager::Instance->DeleteWaypoint(waypoint_);
}

}  // namespace brindlow
