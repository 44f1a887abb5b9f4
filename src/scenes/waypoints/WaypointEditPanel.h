#pragma once

#include <memory>

#include "engine/core/SceneObject.h"
#include "scenes/waypoints/Waypoint.h"
#include "ui/ToolScope.h"

namespace engine {
class Slider;
class Sprite;
class Template;
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

class InputFieldEditGroup;
class WaypointsPanel;

// The edit view of the waypoints panel. It works on a copy, which a preview marker shows, until that is applied.
class WaypointEditPanel : public engine::Component {
  RECORD(WaypointEditPanel);

 public:
  void LinkWaypointsPanel(WaypointsPanel* panel);
  void EditWaypoint(std::shared_ptr<Waypoint> waypoint);
  void SetActiveState(bool isActive);  // switching it off discards the edit
  bool HasChanges() const;             // that are not applied yet

  // Its controls.
  void OnNameEdited(const std::string& text);
  void OnDescriptionEdited(const std::string& text);
  void OnCoordinateEdited();
  void OnRotationSliderValueChanged(float degrees);
  void OnCycleTypeButtonPressed();
  void OnSetToCurrentPositionButtonPressed();
  void OnSetAsViewPositionButtonPressed();
  void OnSetAsFeetPositionButtonPressed();
  void OnPickPositionButtonPressed();
  void OnApplyButtonPressed();
  void OnDiscardButtonPressed();
  void OnTeleportButtonPressed();
  void OnDeleteWaypointButtonPressed();

 protected:
  void OnUpdate() override;
  void OnDisable() override;

 private:
  void UpdateVisuals(bool updatePosition);
  void ShowType();
  void MoveToUser(WaypointType type);
  bool IsPointing() const { return pointing_.IsActive(); }
  void StartPointing();
  void StopPointing();
  void OnTriggerReleased();
  void EndEdit();

  std::shared_ptr<engine::Template> previewTemplate_;
  engine::Ref<InputFieldEditGroup> nameInput_, descriptionInput_, xInput_, yInput_, zInput_;
  engine::Ref<engine::UiText> rotationText_, typeText_;
  engine::Ref<engine::Slider> rotationSlider_;
  engine::Ref<engine::SceneObject> pickPositionIndicator_;
  engine::Ref<engine::UiImage> typeIcon_;
  std::shared_ptr<engine::Sprite> viewpointIcon_, standingPointIcon_;

  engine::Ref<WaypointsPanel> waypointsPanel_;
  engine::Ref<WaypointIndicator> preview_;
  std::shared_ptr<Waypoint> edited_, copy_;  // none between edits
  ToolScope pointing_;                       // holds the trigger while the preview follows the pointer
};

}  // namespace brindlow
