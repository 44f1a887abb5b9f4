/*
 * Places a marker in the scene by its waypoint and keeps its label, symbols and minimap entry in
 * step with it. SetWaypointDefinition fills and activates a marker, UpdateVisuals repeats the
 * display after a change, and Disable empties the marker for reuse. Between Disable and the next
 * SetWaypointDefinition there is no waypoint, so the display methods must not run then.
 */
#include "scenes/waypoints/WaypointIndicator.h"

#include "engine/data/Fields.h"
#include "scenes/minimap/MinimapElement.h"
#include "scenes/waypoints/WaypointIndicatorLabel.h"
#include "scenes/waypoints/WaypointsManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(WaypointIndicator, FIELD(label_).Required(), FIELD(feetSymbol_).Required(), FIELD(viewSymbol_).Required(),
          FIELD(projector_).Required(), FIELD(labelHeightAboveFeet_), FIELD(labelHeightAboveView_))

WaypointIndicatorLabel* WaypointIndicator::Label() const {
  return label_;
}

void WaypointIndicator::Initialise() {
  // The flag, not the pointer, records the search, so a marker without a minimap element does not
  // look for one at each refresh.
  if (!std::exchange(hasInitialised_, true)) minimapElement_ = Owner().Get<MinimapElement>();
}

void WaypointIndicator::SetWaypointDefinition(std::shared_ptr<Waypoint> waypoint) {
  waypoint_ = std::move(waypoint);
  waypoint_->LinkedIndicator = this;
  UpdateVisuals(true);
  Owner().SetActive(true);
}

void WaypointIndicator::UpdateVisuals(bool updatePosition) {
  ShowWaypoint(updatePosition);
  if (!minimapElement_) return;
  minimapElement_->SetElementTooltip("Waypoint", waypoint_->Name);
  // The action can be called after the marker was destroyed or emptied, hence the Ref and the
  // tests. It reads the waypoint when called, so a reused marker leads to its present one.
  minimapElement_->SetOnSelectedAction([marker = Ref(this)] {
    if (marker && marker->waypoint_ && WaypointsManager::Instance)
      WaypointsManager::Instance->TeleportToWaypoint(*marker->waypoint_);
  });
}

void WaypointIndicator::ShowWaypoint(bool updatePosition) {
  Initialise();
  if (updatePosition) Owner().SetLocalPosition(waypoint_->WaypointPosition);
  Owner().SetAngles({0, waypoint_->ViewRotation, 0});
  label_->SetLabel(*waypoint_);
  UpdateIndicatorType();
}

void WaypointIndicator::UpdateIndicatorType() {
  // Every type but ViewPosition, Undefined too, gets the feet symbol and by default the label
  // height 1.8 instead of 0.5.
  const bool isViewpoint = waypoint_->Type == WaypointType::ViewPosition;
  feetSymbol_->SetActive(!isViewpoint);
  viewSymbol_->SetActive(isViewpoint);
  projector_->SetActive(isViewpoint);
  label_->SetLabelHeight(isViewpoint ? labelHeightAboveView_ : labelHeightAboveFeet_);
}

void WaypointIndicator::Disable() {
  waypoint_ = nullptr;
  Owner().SetLocalPose(Vec3(0), kNoRotation);
  SetBeingEditedState(false);
  label_->SetLinkedEditLabel(nullptr);
  Owner().SetActive(false);
}

void WaypointIndicator::SetBeingEditedState(bool isBeingEdited) {
  isBeingEdited_ = isBeingEdited;
  label_->SetBeingEditedState(isBeingEdited);
}

void WaypointIndicator::SetVisible(bool isVisible) {
  // The waypoint is tested too, so that showing all markers does not bring back the disabled ones.
  Owner().SetActive(isVisible && waypoint_);
}

}  // namespace brindlow
