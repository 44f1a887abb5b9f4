#pragma once

#include <optional>

#include "engine/data/Record.h"
#include "layout/alignment/AlignableObject.h"
#include "layout/alignment/RigidMove.h"
#include "layoutmodel/undo/MoveRecorder.h"
#include "manipulation/MoveStart.h"
#include "manipulation/QuarterTurn.h"
#include "ui/ToolScope.h"

namespace brindlow {

// What the snapping grab and the line-up share: a drag with the trigger, during which rays from six faces look for
// the snapping planes of other models. On release the face nearest to a plane lands on it, and sticks to it in later
// drags until it is pulled away. The thumbstick pushes and pulls, and a click to one side gives a quarter turn.
class SnappingGrabBehaviour : public engine::Component {
  RECORD(SnappingGrabBehaviour);

 public:
  // Metres at full scale.
  static constexpr float kAlignmentRayLength = 0.5f;
  static constexpr float kSnappingDistance = 0.2f;

  bool IncrementalMove() const { return incrementalMove_; }  // positions keep to a grid of 0.1 m
  void SetIncrementalMove(bool isOn) { incrementalMove_ = isOn; }
  void SetActiveState(bool isActive);  // whether drags may start
  void StopGripping();                 // sets down what is dragged
  bool IsDragging() const { return drag_.has_value(); }

 protected:
  void OnStart() override;
  void OnUpdate() override;
  void OnDisable() override { StopListening(); }

  static AlignableObject* FocusedModel();  // none for what may not be moved
  static GestureHandler& Hand();
  static float LayoutScale();

  void ListenToTrigger(std::function<void()> onPressed);
  void StopListening();
  bool HasEvents() const { return buttons_.IsActive(); }
  bool StartHolding();  // false if a button is already held or drags may not start
  // Takes along the groups of the models. Turns are about the pivot, and the grid applies to its position.
  void BeginDrag(std::span<const AlignableObject* const> models, const engine::Pose& pivot, float diagonal);
  const engine::Pose& Pivot() const { return drag_->move.Pivot(); }
  bool IsOnFloor() const;

  virtual FaceRays Rays() const { return {}; }
  virtual AlignedSides* Sides() { return nullptr; }                    // none once the dragged models are gone
  virtual std::optional<engine::Vec3> TurnAxis() const { return {}; }  // none while it may not turn
  virtual void OnFaceLeft(int /*side*/) {}  // when a drag begins: it was moved since the last one
  virtual void OnStuckFace(int /*side*/, const SnappingHit&) {}
  virtual void OnFreeFace(int /*side*/, const RayStruct&, const std::optional<SnappingHit>&) {}
  virtual void OnSetDown(bool /*hasSnapped*/) {}  // moves made here are part of the undo record

  ToolScope buttons_;

 private:
  struct Snap {
    int side;
    SnappingHit hit;
  };
  struct Drag {
    MoveRecorder recorder;
    RigidMove move;
    engine::Vec3 startPosition, trackStart;
    float diagonal;
    MoveStart start;
    std::optional<QuarterTurn> turn;
    std::optional<Snap> snap;
  };

  void ReleaseMovedFaces();
  void PushOrPull();
  engine::Vec3 HeldAt() const;
  std::optional<float> HeightOnFloor(engine::Vec3 pivot) const;
  void TouchDownHandler();
  void FollowPointer();
  void HoldStuckFaces();
  void SearchSnap();
  void ShowIndicator();
  void SetDown();
  void GiveInputBack();

  engine::Ref<engine::SceneObject> alignmentIndicator_;  // its plane is perpendicular to its up axis
  ControllerTooltipsManager::Message triggerTooltipMessage_, rotatePushPullTooltipMessage_;

  std::optional<Drag> drag_;
  engine::Ref<engine::SceneObject> trackingPoint_;  // on the hand, where the ray took hold
  ToolScope thumbstick_;
  bool incrementalMove_ = false;
  bool isGripping_ = false;
  bool isActive_ = true;
};

}  // namespace brindlow
