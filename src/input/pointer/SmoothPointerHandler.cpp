/*
 * Moves a pointer after the hand and draws its line. Follow runs when the hands have moved and
 * brings pointerTransform_ to RayOrigin, damped according to the current settings. OnBeforeRender
 * then decides anew whether the line is drawn and bends it towards rayEndPosition_, which others
 * set. RayOrigin is the object given to MoveRayOrigin or, without one, the target on the
 * controller.
 */
#include "input/pointer/SmoothPointerHandler.h"

#include "engine/app/DesktopView.h"
#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/devices/Devices.h"
#include "engine/math/Math.h"
#include "engine/render/Material.h"
#include "input/controllers/KelvaneControllerHandler.h"
#include "input/pointer/BezierCurvePath.h"

namespace brindlow {

using engine::Quat;
using engine::Vec3;

COMPONENT(SmoothPointerHandler, FIELD(pointerTransform_).Required(), FIELD(pointerTargetTransform_).Required(),
          FIELD(bezierCurvePath_).Required(), FIELD(pointerStartsActive_))

void SmoothPointerHandler::OnWake() {
  controllerHandler_ = Owner().Get<KelvaneControllerHandler>();
  if (controllerHandler_) bezierCurvePath_->SetAttachedControllerPriority(controllerHandler_->Priority());
  bezierCurvePath_->InstantiatePath();
  // Comes last because it already sets the visibility of the path made above.
  SetPointerActive(pointerStartsActive_);
}

void SmoothPointerHandler::MoveRayOrigin(engine::SceneObject* transform) {
  engine::Log::Info("MoveRayOrigin: {}", transform ? transform->Name() : "none");
  transformToFollow_ = transform;
}

engine::SceneObject* SmoothPointerHandler::RayOrigin() const {
  return transformToFollow_ ? transformToFollow_ : pointerTargetTransform_;
}

void SmoothPointerHandler::SetPointerVisible(bool isVisible) {
  bezierCurvePath_->SetUseTransparentMaterial(!isVisible);
}

void SmoothPointerHandler::SetPointerMat(std::shared_ptr<engine::Material> material) {
  bezierCurvePath_->SetPointerMat(std::move(material));
}

void SmoothPointerHandler::SetPointerActive(bool isActive) {
  pointerActive_ = isActive;
  // IsDrawn reads pointerActive_, so the flag has to be set first. Listeners hear of each call,
  // even if nothing changed, and get the requested state, not whether the line is drawn.
  bezierCurvePath_->SetPointerVisibility(IsDrawn());
  OnPointerActiveStatusChanged(isActive);
}

bool SmoothPointerHandler::IsPointing() const {
  // A pointer without a controller, or without devices, counts as pointing.
  if (!controllerHandler_ || !engine::Devices::Exists()) return true;
  return engine::Devices::Get().Current().Controller(HandOf(controllerHandler_->Handedness())).isPointing;
}

// Without a visible hand, the line would begin in mid-air.
bool SmoothPointerHandler::IsDrawn() const {
  return pointerActive_ && !isLineHidden_ && IsPointing() &&
         (!controllerHandler_ || controllerHandler_->ControllerTracked());
}

void SmoothPointerHandler::Follow() {
  if (!pointerActive_) return;
  // A mouse needs no smoothing.
  if (engine::DesktopView::IsInUse())
    return pointerTransform_->SetPose(RayOrigin()->Position(), RayOrigin()->Rotation());
  FollowPosition();
  FollowRotation();
}

void SmoothPointerHandler::FollowPosition() {
  const Vec3 from = pointerTransform_->Position(), to = RayOrigin()->Position();
  const PointerSmoothingSettings& settings = currentSmoothingParameters_;
  // The share of the way to go in this call: 2 mm with a limit of 5 mm gives 0.4, so the pointer
  // moves 0.8 mm. From 5 mm on it jumps to the hand.
  const float step = settings.UseSmoothing ? glm::distance(from, to) / settings.PositionSmoothing : 1;
  pointerTransform_->SetPosition(step < 1 ? engine::Lerp(from, to, step) : to);
}

void SmoothPointerHandler::FollowRotation() {
  const Quat from = pointerTransform_->Rotation(), to = RayOrigin()->Rotation();
  const PointerSmoothingSettings& settings = currentSmoothingParameters_;
  // The same for angles: 0.3 degrees with a limit of 1.5 gives 0.2, a turn of about 0.06 degrees.
  const float step = settings.UseSmoothing ? engine::AngleBetween(from, to) / settings.RotationSmoothing : 1;
  pointerTransform_->SetRotation(step < 1 ? engine::Lerp(from, to, step) : to);
}

void SmoothPointerHandler::OnBeforeRender() {
  // Tracking and pointing change without a call to this class, so visibility is checked again
  // here.
  bezierCurvePath_->SetPointerVisibility(IsDrawn());
  if (IsDrawn()) UpdateCurvePointer();
}

void SmoothPointerHandler::UpdateCurvePointer() {
  // Starts at the undamped origin, not at pointerTransform_, so the line stays attached to the
  // hand.
  bezierCurvePath_->RecalculateCurve(RayOrigin()->Position(), RayOrigin()->Forward(), rayEndPosition_);
}

}  // namespace brindlow
