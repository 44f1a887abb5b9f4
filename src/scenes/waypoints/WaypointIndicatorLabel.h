#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class CanvasGroup;
class SphereCollider;
class UiText;
}  // namespace engine

namespace brindlow {

class PlayerCollider;
class Waypoint;

// The name and description above a marker. It fades as the user comes close, and near the label of the edit preview.
class WaypointIndicatorLabel : public engine::Component {
  RECORD(WaypointIndicatorLabel);

 public:
  void SetLabel(const Waypoint& waypoint);
  void SetLabelHeight(float height);
  void SetLinkedEditLabel(WaypointIndicatorLabel* label) { linkedEditLabel_ = label; }
  void SetBeingEditedState(bool isBeingEdited);
  void SetColliderInteractability(bool isInteractable);

 protected:
  void OnStart() override;
  void OnUpdate() override;
  void OnTriggerEnter(engine::Collider& other) override;
  void OnTriggerExit(engine::Collider& other) override;

 private:
  float DistanceTo(const engine::Component& other) const;
  float AlphaFromUser() const;
  float AlphaFromEditLabel() const;
  void SetAlpha(float alpha);

  engine::Ref<engine::UiText> nameText_, descriptionText_;
  engine::Ref<engine::SceneObject> editingIndicator_;
  engine::Ref<engine::Collider> boxCollider_;           // what the pointer hits
  engine::Ref<engine::SphereCollider> sphereCollider_;  // the user is tracked within it
  engine::Ref<engine::CanvasGroup> canvasGroup_;
  float distanceToDisableLabelUserProximity_ = 1.5f;
  float proximityToStartHidingWhenNearEditLabel_ = 2;
  float proximityToFullyHideWhenNearEditLabel_ = 1;

  engine::Ref<WaypointIndicatorLabel> linkedEditLabel_;
  engine::Ref<PlayerCollider> trackedPlayer_;
};

}  // namespace brindlow
