#pragma once

#include <memory>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "scenes/waypoints/Waypoint.h"

namespace brindlow {

class MinimapElement;
class WaypointIndicatorLabel;

// The marker of a waypoint in the scene and on the minimap. Markers are reused for other waypoints.
class WaypointIndicator : public engine::Component {
  RECORD(WaypointIndicator);

 public:
  const std::shared_ptr<Waypoint>& PointDefinition() const { return waypoint_; }
  WaypointIndicatorLabel* Label() const;

  virtual void SetWaypointDefinition(std::shared_ptr<Waypoint> waypoint);  // also activates the marker
  void UpdateVisuals(bool updatePosition);
  void Disable();  // hides it, without a waypoint, for later reuse
  void SetBeingEditedState(bool isBeingEdited);
  bool IsBeingEdited() const { return isBeingEdited_; }
  void SetVisible(bool isVisible);  // a marker without a waypoint stays hidden

 protected:
  void Initialise();                       // looks up the minimap element, once
  void ShowWaypoint(bool updatePosition);  // pose, label and type: all but the minimap's tooltip and action
  void UpdateIndicatorType();

  std::shared_ptr<Waypoint> waypoint_;
  engine::Ref<MinimapElement> minimapElement_;  // may be none

 private:
  engine::Ref<WaypointIndicatorLabel> label_;
  engine::Ref<engine::SceneObject> feetSymbol_, viewSymbol_;
  engine::Ref<engine::SceneObject> projector_;  // marks the floor below a viewpoint
  float labelHeightAboveFeet_ = 1.8f, labelHeightAboveView_ = 0.5f;
  bool isBeingEdited_ = false;
  bool hasInitialised_ = false;
};

}  // namespace brindlow
