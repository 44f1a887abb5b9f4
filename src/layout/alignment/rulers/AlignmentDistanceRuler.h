#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "layout/alignment/AlignableSurfaceSide.h"

namespace engine {
class UiText;
}

namespace brindlow {

// A line across the gap between a face and its neighbour, with two end caps and a label that faces the camera.
class AlignmentDistanceRuler : public engine::Component {
  RECORD(AlignmentDistanceRuler);

 public:
  void SetRulerPositions(engine::Vec3 start, engine::Vec3 end);  // in the world
  void EnableRuler() { Owner().SetActive(true); }
  void DisableRuler() { Owner().SetActive(false); }
  void UpdateRuler();           // turns the label to the camera, and keeps it large enough to be read from there
  void NotifyPosition() const;  // shows it to the other users as it is now

  float GetDistance() const { return glm::distance(startPosition_, endPosition_); }
  bool GetVisibility() const { return Owner().IsActive(); }
  engine::SceneObject& GetTextTransform() const;
  void SetRulerAlignmentDirection(AlignmentDirection direction) { alignmentDirection_ = direction; }
  void SetAttachedModel(engine::SceneObject* model) { modelObject_ = model; }
  void SetInstance(int instanceId) { instanceId_ = instanceId; }

  // No caller yet.
  engine::Vec3 GetStartPositon() const { return startPosition_; }
  engine::Vec3 GetEndPosition() const { return endPosition_; }
  AlignmentDirection GetRulerAlignmentDirection() const { return alignmentDirection_; }
  engine::SceneObject* GetAttachedModel() const { return modelObject_; }

 protected:
  void OnLateUpdate() override { UpdateRuler(); }

 private:
  void UpdateLabelText();
  void UpdateRulerLine();

  engine::Ref<engine::SceneObject> rulerLine_;              // two units long along y; its parent is turned
  engine::Ref<engine::SceneObject> rulerStart_, rulerEnd_;  // their y scale is their height
  engine::Ref<engine::SceneObject> textCanvas_;             // the parent of the label's canvas
  engine::Ref<engine::UiText> rulerText_;

  engine::Vec3 startPosition_{0}, endPosition_{0};
  AlignmentDirection alignmentDirection_ = AlignmentDirection::None;
  engine::Ref<engine::SceneObject> modelObject_;
  int instanceId_ = -1;
};

}  // namespace brindlow
