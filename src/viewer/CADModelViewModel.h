#pragma once

#include <functional>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "shell/ApplicationManager.h"
#include "shell/PointerInterfaces.h"

namespace brindlow {

class GestureManager;
class PositionModelBehaviour;

// Moves the object that holds the loaded model: standard views, the scale toggle, the drop to the floor, and in
// each frame the gesture that the gesture manager reports.
class CADModelViewModel : public engine::Component, public ISelectionHandler {
  RECORD(CADModelViewModel);

 public:
  engine::Event<float> OnScaleChanged;  // the holder's new scale
  engine::Event<> Transformed;          // in each step of a view turn or scale animation, and after a reset

  // Shows a model that was just loaded at full scale. Without a fixed origin the user places it.
  void ShowModel();
  bool IsBeingPlaced() const;
  void SetModel();        // sets full scale, and changes nothing else
  void ResetTransform();  // also ends placing and all animations
  void StopAnimations();  // and placing; the model stays where it is
  void Clear();           // hides the menu's rows

  void ResetScale();  // animates to full scale, or from full scale back to the scale before
  void ResetOrientation();
  void ResetRotation();
  bool SetView(ViewDirection direction);  // false when the model shows that side already
  void StartDropToFloor();

  void SetActions(std::function<void()> showSelectMenu) { showSelectMenuAction_ = std::move(showSelectMenu); }
  void ShowSelectMenu();
  void HideMenu();
  void ShowMenu(bool hasCarousel);

  void OnSelect(IGazeRay* ray) override;

  // No caller yet.
  void TransitionToScale(float factor);
  void UpdateDistanceToScale();  // steps back and up by half of what the scale has grown since the last call
  void SwitchToModelView();

 protected:
  void OnWake() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  void KeepDropOnGrip(GestureManager& gestures);
  bool ApplyGesture(const GestureManager& gestures);  // false when there is none
  void Zoom(float value);
  void Translate(engine::Vec3 axis, float value);
  void Rotate(engine::Vec3 push);
  void Place();
  void Follow(const GestureManager& gestures);
  void EndPlacingAndFollowing();
  void ShowFrame(bool isShown);
  void MoveSmoothlyTo(engine::Vec3 target);
  void ReportScale();

  void StartScaling(engine::Vec3 target);
  void SmoothScale();
  engine::Routine Turn(engine::Quat from, engine::Quat to, float seconds);
  engine::Routine Drop();

  engine::Ref<engine::SceneObject> modelFrame_;  // a box of size 1, shown around the model in the Position gesture
  float zoomSensitivity_ = 4;
  float rotationSensitivity_ = 180;  // degrees a second
  float followSensitivity_ = 1;      // metres a second
  float rotationSpeed_ = 2;          // half turns a second, for the standard views

  engine::Ref<PositionModelBehaviour> positionModel_;
  std::function<void()> showSelectMenuAction_;
  engine::RoutineHandle turn_, drop_;

  bool isScaling_ = false;
  engine::Vec3 scaleFrom_{1}, scaleTo_{1};
  double scaleTime_ = 0;  // when the animation began
  engine::Vec3 previousScale_{1};
  float originalScale_ = 1;
  float autoScaleStart_ = 1;
  float minScale_ = 0.02f;
  float reportedScale_ = 1;

  bool isPositioning_ = false;
  bool isFollowing_ = false;
  bool isGripDropping_ = false;
  float followDistance_ = 0;
  engine::Vec3 moveVelocity_{0};
  float rotateVelocity_ = 0;
  engine::Vec3 lastMovePosition_{0};
};

}  // namespace brindlow
