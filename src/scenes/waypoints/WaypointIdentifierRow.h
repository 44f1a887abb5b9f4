#pragma once

#include <memory>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class UiText;
}

namespace brindlow {

class Waypoint;

// A waypoint in the list: pressing it jumps there.
class WaypointIdentifierRow : public engine::Component {
  RECORD(WaypointIdentifierRow);

 public:
  void SetLinkedDefinition(std::shared_ptr<Waypoint> waypoint);
  void UpdateVisuals();
  void SetAuthoringModeState(bool isAuthoring);  // shows the edit and delete buttons

  // Its buttons.
  void OnRowSelected();
  void OnEditButtonPressed();
  void OnDeleteButtonPressed();

 private:
  engine::Ref<engine::UiText> nameText_, descriptionText_;
  engine::Ref<engine::SceneObject> editButtons_;
  std::shared_ptr<Waypoint> waypoint_;
};

}  // namespace brindlow
