// Labels that hang on a line from a point of the model, and that the user drags anywhere around it.
#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/ui/PointerEvent.h"

namespace engine {
class Camera;
}

namespace brindlow {

class GazeRayHandler;
class GestureHandler;
class GestureManager;

// The label's place, its line, its direction, and the pop-up that opens when a ray rests on it. It is dragged with a
// controller's ray, while its trigger is held.
class DraggableAnnotationHandler : public engine::Component,
                                   public engine::IPointerEnterHandler,
                                   public engine::IPointerExitHandler {
  RECORD(DraggableAnnotationHandler);

 public:
  engine::Event<> DraggableAnnotationUpdated;  // after each frame's updates
  // The ray has rested long enough: whoever listens decides whether to open the pop-up, and is asked in
  // each frame until then.
  engine::Event<> PopUpActivated;
  engine::Event<> OnAnnotationRepositioned;  // by the user
  engine::Event<GazeRayHandler*> PointerExitedPanel;

  engine::SceneObject* AnnotationLineStart() const { return annotationLineStartTransform_; }
  engine::SceneObject* TextCanvas() const { return textCanvas_; }
  engine::SceneObject* PopUp() const { return popupElement_; }
  bool IsHoveredOver() const { return hoveredOver_; }
  engine::Vec3 Offset() const { return offsetDistance_; }  // from the line's start, in the world

  virtual void MoveOffset(engine::Vec3 movementValue, bool userMovement);
  void UpdateAnnotationLine();
  void RepositionTextCanvas();
  void UpdateLabelRotation();
  void SetPopupVisibility(bool isVisible);
  void UpdateAttachmentNodePosition();
  void SetDraggableBlockedState(bool isBlocked) { isBlocked_ = isBlocked; }
  virtual void ProcessDraggableAnnotationStart();
  bool ProcessDraggableAnnotationEnd();  // false when nothing was being dragged
  void OnCurrentViewingCameraChanged(engine::Camera* newCamera);
  virtual bool CanSetPopupVisibility() const { return PopUpActivated.Count() == 0; }
  virtual bool CanActivatePopup() const { return true; }
  void HandlePopUp();
  void BlockRaycasts(bool isBlocking);  // else rays pass through the label
  void OnPointerEnter(const engine::PointerEvent& event) override;
  void OnPointerExit(const engine::PointerEvent& event) override;

  // No caller yet.
  bool CanExit() const { return hoveredOver_; }

 protected:
  void OnWake() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnLateUpdate() override;
  void OnDestroy() override;
  virtual void DoUpdate();      // each frame of a drag
  virtual void DoLateUpdate();  // each frame

 private:
  void BeginHover();
  void EndHover();
  engine::Routine OpenPopUp();
  engine::Routine ClosePopUp();
  GestureHandler* HandOf(const GazeRayHandler* ray) const;
  void StartDrag();
  void EndDrag();

  engine::Ref<engine::SceneObject> textCanvas_;
  engine::Ref<engine::SceneObject> annotationLineMesh_;  // two units long along y at scale 1
  engine::Ref<engine::SceneObject> annotationLineEndTransform_;
  engine::Ref<engine::SceneObject> annotationLineStartTransform_;
  engine::Ref<engine::SceneObject> annotationLineAttachmentNode_;
  engine::Ref<engine::SceneObject> popupElement_;
  float popupDelayTime_ = 1;
  float popupClosingDelayTime_ = 0.5f;
  engine::Ref<engine::SceneObject> camera_;
  engine::Vec3 offsetDistance_{0};
  bool interactionActive_ = false;
  bool hoveredOver_ = false;
  bool popupActive_ = false;
  bool isBlocked_ = false;
  float popUpRemainOpenTime_ = 0.5f;
  float remainingPopupTime_ = 1;
  engine::RoutineHandle popupCountdown_;

  float dragTimeThreshold_ = 0.1f;
  float remainingDragThresholdTime_ = 0;
  float pointerDistance_ = 0;
  engine::Vec3 currentPointerPosition_{0};
  engine::Ref<GestureManager> gestureManager_;
  engine::Ref<GazeRayHandler> currentGazeRayHandler_;
  engine::Ref<GazeRayHandler> currentlyHoveringRayHandler_;  // the one that entered first
};

using BaseDraggableAnnotationHandler = DraggableAnnotationHandler;

// On a button of a label: no drag begins on it.
class DraggableAnnotationHandlerBlocker : public engine::Component,
                                          public engine::IPointerEnterHandler,
                                          public engine::IPointerExitHandler {
  RECORD(DraggableAnnotationHandlerBlocker);

 public:
  void SetDraggableBlockedState(bool isBlocked);
  void OnPointerEnter(const engine::PointerEvent&) override { SetDraggableBlockedState(true); }
  void OnPointerExit(const engine::PointerEvent&) override { SetDraggableBlockedState(false); }

 protected:
  void OnDisable() override;

 private:
  engine::Ref<DraggableAnnotationHandler> draggableAnnotationHandler_;
  bool draggableBlocked_ = false;
};

}  // namespace brindlow
