/*
 * Holds a label at an offset from its line's start, turns it to the viewer and lets a controller's
 * ray drag it. Place and line both derive from offsetDistance_: MoveOffset changes it, and the
 * late update lays out label and line from it. Pointer events mark one ray as hovering, whose
 * trigger starts and ends a drag, while OnUpdate passes the ray's movement to MoveOffset. Hovering
 * also drives two routines that open and close the pop-up after a delay; they share one handle, so
 * that starting one stops the other.
 */
#include "ui/space/DraggableAnnotationHandler.h"

#include "engine/core/Clock.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "input/gestures/GestureHandler.h"
#include "input/gestures/GestureManager.h"
#include "input/pointer/GazeManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "ui/menu/OverlayMenuReactBehaviour.h"

using namespace engine;

namespace brindlow {

COMPONENT(DraggableAnnotationHandler, FIELD(textCanvas_).Required(), FIELD(annotationLineMesh_),
          FIELD(annotationLineEndTransform_), FIELD(annotationLineStartTransform_),
          FIELD(annotationLineAttachmentNode_), FIELD(popupElement_), FIELD(popupDelayTime_),
          FIELD(popupClosingDelayTime_), FIELD(dragTimeThreshold_), METHOD(SetPopupVisibility))
COMPONENT(DraggableAnnotationHandlerBlocker, FIELD(draggableAnnotationHandler_).Required())

namespace {
constexpr float LABEL_HEIGHT = 0.01f;              // metres
constexpr float LABEL_ABOVE_NODE_HEIGHT = 0.075f;  // towards the viewer
}  // namespace

// Place and line ----------------------------------------------------------------------------------

void DraggableAnnotationHandler::MoveOffset(Vec3 movementValue, bool userMovement) {
  offsetDistance_ += movementValue;
  UpdateAnnotationLine();
  // Listeners hear of the move while the label itself still stands at its former place; offset and
  // line are already new.
  if (userMovement) OnAnnotationRepositioned();
  textCanvas_->SetPosition(textCanvas_->Position() + movementValue);
}

void DraggableAnnotationHandler::UpdateAnnotationLine() {
  if (!annotationLineStartTransform_) return;
  const Vec3 start = annotationLineStartTransform_->Position();
  // The square of a hundredth of a millimetre. A shorter offset does not switch the line on, but
  // does not switch it off either.
  const bool hasLength = glm::dot(offsetDistance_, offsetDistance_) >= 1e-10f;
  if (SceneObject* line = annotationLineMesh_) {
    if (hasLength) line->SetActive(true);
    line->SetPosition(start + offsetDistance_ * 0.5f);
    line->SetUp(Normalized(offsetDistance_ * 0.5f));
    Vec3 scale = line->LocalScale();
    // Half the length, because of the mesh's two units: under an unscaled parent, an offset of 0.4
    // m needs a scale of 0.2.
    scale.y = glm::length(offsetDistance_) * 0.5f;
    line->SetLocalScale(scale);
  }
  if (SceneObject* end = annotationLineEndTransform_) {
    if (hasLength) end->SetActive(true);
    end->SetPosition(start + offsetDistance_);
  }
}

void DraggableAnnotationHandler::RepositionTextCanvas() {
  if (!annotationLineStartTransform_) return;
  const float scale = textCanvas_->Parent() ? textCanvas_->Parent()->WorldScale().x : 1;
  // The label's forward points away from the viewer, so subtracting it brings the label in front
  // of the line's end. Both distances grow and shrink with the parent's scale.
  const Vec3 lift = textCanvas_->Up() * LABEL_HEIGHT - textCanvas_->Forward() * LABEL_ABOVE_NODE_HEIGHT;
  textCanvas_->SetPosition(annotationLineStartTransform_->Position() + offsetDistance_ + lift * scale);
}

void DraggableAnnotationHandler::UpdateLabelRotation() {
  if (camera_) textCanvas_->SetRotation(LookRotation(textCanvas_->Position() - camera_->Position()));
}

void DraggableAnnotationHandler::UpdateAttachmentNodePosition() {
  if (annotationLineAttachmentNode_ && annotationLineStartTransform_)
    annotationLineAttachmentNode_->SetPosition(annotationLineStartTransform_->Position());
}

void DraggableAnnotationHandler::OnCurrentViewingCameraChanged(Camera* newCamera) {
  camera_ = newCamera ? &newCamera->Owner() : nullptr;
}

void DraggableAnnotationHandler::OnUpdate() {
  if (interactionActive_) DoUpdate();
}

void DraggableAnnotationHandler::OnLateUpdate() {
  if (!annotationLineStartTransform_) return;
  UpdateAttachmentNodePosition();
  // The rotation must come before DoLateUpdate, whose lift is taken along the label's own axes.
  // Listeners to DraggableAnnotationUpdated run in between, so a MoveOffset of theirs still counts
  // for the label's place in this frame.
  UpdateLabelRotation();
  DraggableAnnotationUpdated();
  if (offsetDistance_ != Vec3(0)) UpdateAnnotationLine();
  DoLateUpdate();
}

void DraggableAnnotationHandler::ProcessDraggableAnnotationStart() {
  currentPointerPosition_ = textCanvas_->Position();
  interactionActive_ = true;
}

bool DraggableAnnotationHandler::ProcessDraggableAnnotationEnd() {
  return std::exchange(interactionActive_, false);
}

// The pop-up --------------------------------------------------------------------------------------

void DraggableAnnotationHandler::SetPopupVisibility(bool isVisible) {
  popupActive_ = isVisible;
  if (isVisible) popUpRemainOpenTime_ = popupClosingDelayTime_;
  if (popupElement_) popupElement_->SetActive(isVisible);
}

void DraggableAnnotationHandler::BeginHover() {
  if (hoveredOver_) return;
  hoveredOver_ = true;
  remainingPopupTime_ = popupDelayTime_;
  if (popupElement_) HandlePopUp();
}

void DraggableAnnotationHandler::EndHover() {
  hoveredOver_ = false;
  // Drops an opening that is still waiting. If no pop-up is open, the closing routine ends without
  // doing anything.
  popupCountdown_.Stop();
  popupCountdown_ = StartRoutine(ClosePopUp());
}

void DraggableAnnotationHandler::HandlePopUp() {
  popupCountdown_.Stop();
  popupCountdown_ = StartRoutine(OpenPopUp());
}

// After the delay the pop-up opens by itself if nobody listens to PopUpActivated, unless a
// subclass decides otherwise. With listeners, the event is raised in each frame until one of them
// shows the pop-up or the ray leaves.
Routine DraggableAnnotationHandler::OpenPopUp() {
  while (hoveredOver_ && !popupActive_) {
    if (remainingPopupTime_ > 0)
      remainingPopupTime_ -= Clock::Step();
    else if (CanSetPopupVisibility())
      SetPopupVisibility(true);
    else if (CanActivatePopup())
      PopUpActivated();
    co_await NextFrame();
  }
}

Routine DraggableAnnotationHandler::ClosePopUp() {
  // A ray that returns in time ends the loop, and the pop-up stays open.
  while (!hoveredOver_ && popupActive_) {
    if (popUpRemainOpenTime_ > 0)
      popUpRemainOpenTime_ -= Clock::Step();
    else
      SetPopupVisibility(false);
    co_await NextFrame();
  }
}

// Dragging ----------------------------------------------------------------------------------------

void DraggableAnnotationHandler::OnWake() {
  for (SceneObject* shown : {textCanvas_.Get(), annotationLineMesh_.Get(), annotationLineEndTransform_.Get()})
    if (shown) shown->GetOrAdd<OverlayMenuReactBehaviour>();
}

void DraggableAnnotationHandler::OnStart() {
  gestureManager_ = GestureManager::Instance;
  OnCurrentViewingCameraChanged(Camera::Main());
}

void DraggableAnnotationHandler::OnDestroy() {
  // The line's start goes with the label, so nothing else may rely on it afterwards.
  Owner().World().Destroy(annotationLineStartTransform_);
  ProcessDraggableAnnotationEnd();
}

void DraggableAnnotationHandler::BlockRaycasts(bool isBlocking) {
  if (textCanvas_) textCanvas_->GetOrAdd<CanvasGroup>()->SetTakesPointer(isBlocking);
}

// Only the pointer ray and the menu ray belong to a controller here. Any other ray gives null, so
// it can hover but not drag.
GestureHandler* DraggableAnnotationHandler::HandOf(const GazeRayHandler* ray) const {
  const GazeManager* rays = GazeManager::Instance;
  if (!rays || !gestureManager_ || !ray) return nullptr;
  if (ray == rays->PointerRay()) return gestureManager_->PrimaryControllerGestureHandler();
  return ray == rays->MenuRay() ? gestureManager_->SecondaryControllerGestureHandler() : nullptr;
}

void DraggableAnnotationHandler::OnPointerEnter(const PointerEvent& event) {
  const GazeManager* rays = GazeManager::Instance;
  // The first ray keeps the label until it leaves. A second one is ignored, so that only one
  // hand's trigger can start a drag.
  if (IsHoveredOver() || !rays) return;
  GazeRayHandler* ray = rays->GetGazeRayForPointerEventData(event);
  currentlyHoveringRayHandler_ = ray;
  if (GestureHandler* hand = HandOf(ray)) hand->TriggerPressed.Add(this, &DraggableAnnotationHandler::StartDrag);
  BeginHover();
}

void DraggableAnnotationHandler::OnPointerExit(const PointerEvent& event) {
  const GazeManager* rays = GazeManager::Instance;
  if (!IsHoveredOver() || !rays) return;
  GazeRayHandler* ray = rays->GetGazeRayForPointerEventData(event);
  if (ray != currentlyHoveringRayHandler_) return;
  // Only the press is unhooked. A running drag has its own ray and release handler, so it goes on
  // when the ray slips off the label.
  if (GestureHandler* hand = HandOf(ray)) hand->TriggerPressed.RemoveAll(this);
  currentlyHoveringRayHandler_ = nullptr;
  EndHover();
  PointerExitedPanel(ray);
}

void DraggableAnnotationHandler::StartDrag() {
  const GazeRayHandler* ray = currentlyHoveringRayHandler_;
  // Blocking is looked at only here, so it does not stop a drag that is already running.
  if (!ray || interactionActive_ || isBlocked_) return;
  ProcessDraggableAnnotationStart();
  currentGazeRayHandler_ = currentlyHoveringRayHandler_;
  // Fixed for the whole drag: the label follows as if at the end of a rod held by the controller.
  pointerDistance_ = ray->Distance();
  remainingDragThresholdTime_ = dragTimeThreshold_;
  // Replaces the label's own position, set by ProcessDraggableAnnotationStart. Movement is
  // measured between points on the ray, so the label does not jump to the ray when the drag
  // begins.
  currentPointerPosition_ = ray->RayOriginPosition() + ray->RayOriginForward() * pointerDistance_;
  if (GestureHandler* hand = HandOf(ray)) hand->TriggerReleased.Add(this, &DraggableAnnotationHandler::EndDrag);
}

void DraggableAnnotationHandler::EndDrag() {
  // The hand is found through the ray, so this must come before the ray is forgotten.
  if (GestureHandler* hand = HandOf(currentGazeRayHandler_)) hand->TriggerReleased.RemoveAll(this);
  if (ProcessDraggableAnnotationEnd()) currentGazeRayHandler_ = nullptr;
}

void DraggableAnnotationHandler::DoUpdate() {
  // A press shorter than the threshold moves nothing. The stored point is still that of the press,
  // so the first step afterwards makes up for the movement meanwhile.
  if (remainingDragThresholdTime_ > 0) {
    remainingDragThresholdTime_ -= Clock::Step();
    return;
  }
  const GazeRayHandler* ray = currentGazeRayHandler_;
  if (!ray) return;
  const Vec3 pointer = ray->RayOriginPosition() + ray->RayOriginForward() * pointerDistance_;
  MoveOffset(pointer - std::exchange(currentPointerPosition_, pointer), true);
}

void DraggableAnnotationHandler::DoLateUpdate() {
  RepositionTextCanvas();
}

// Blocking ----------------------------------------------------------------------------------------

void DraggableAnnotationHandlerBlocker::SetDraggableBlockedState(bool isBlocked) {
  if (!draggableAnnotationHandler_) return;
  draggableBlocked_ = isBlocked;
  draggableAnnotationHandler_->SetDraggableBlockedState(isBlocked);
}

void DraggableAnnotationHandlerBlocker::OnDisable() {
  // A button disabled under the ray lifts its block here, as the label would otherwise stay
  // blocked until some later exit. The flag keeps a button that has set no block from lifting
  // another's.
  if (draggableBlocked_) SetDraggableBlockedState(false);
}

}  // namespace brindlow
