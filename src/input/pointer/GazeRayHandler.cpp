/*
 * Works out each frame what a controller's ray or near-grabbing reach is on, and tells objects
 * when focus enters or leaves them. OnUpdate takes one raycast and fills the laser's data from it,
 * then the proximity data if that source is in use. Only the source in use sends enter calls, and
 * the handlers entered last are remembered so that the exit goes to the same ones.
 * ChangeGazeFocusSource hands focus from one source to the other.
 */
#include "input/pointer/GazeRayHandler.h"

#include "engine/data/Fields.h"
#include "engine/physics/Collider.h"
#include "engine/render/Material.h"
#include "engine/ui/PointerEvent.h"
#include "input/IControllerCanvases.h"
#include "input/pointer/GrabControllerProximityHandler.h"
#include "input/pointer/SmoothPointerHandler.h"

namespace brindlow {

using engine::SceneObject;
using engine::Vec3;

COMPONENT(GazeRayHandler, FIELD(rayInteractor_).Required(), FIELD(grabControllerProximityHandler_))

namespace {
constexpr float kHalfFocusDistance = GazeManager::kMaxFocusDistance / 2;
constexpr float kIdleLineLength = 10;  // metres, of a pointer that meets nothing
}  // namespace

bool GazeRayHandler::IsPointerActive() const {
  return rayInteractor_->GetSmoothPointerHandler()->PointerActive();
}

SceneObject* GazeRayHandler::GetRaycasterTransform() const {
  return rayInteractor_->GetSmoothPointerHandler()->RayOrigin();
}

int GazeRayHandler::HitLayer() const {
  return hitInfo_.collider ? hitInfo_.collider->Owner().Layer() : -1;
}

void GazeRayHandler::OnUpdate() {
  SmoothPointerHandler* pointer = rayInteractor_->GetSmoothPointerHandler();
  if (!pointer->PointerActive()) return;
  const PointerRaycast cast = rayInteractor_->GetCurrentRaycast();
  hitInfo_ = cast.hit;
  const SceneObject& origin = *rayInteractor_->RayOrigin();
  gazeOrientation_ = origin.Angles();
  // The laser's data is refreshed in near grabbing too, so a switch back finds a current target to
  // enter.
  OnUpdatePointerFocus({origin.Position(), origin.Forward()}, cast);
  if (currentFocusedObjectSource_ == Source::ProximitySourced) OnUpdateProximityFocus();

  const SceneObject& followed = *GetRaycasterTransform();
  rayOriginPosition_ = followed.Position();
  rayOriginForward_ = followed.Forward();
  // The line is drawn from the pointer handler's own ray origin, not from the interactor's origin
  // used for focus. Without a hit it ends 10 m ahead.
  pointer->SetRayEndPosition(cast.isHit ? hitInfo_.point : rayOriginPosition_ + rayOriginForward_ * kIdleLineLength);
}

void GazeRayHandler::OnUpdatePointerFocus(engine::Ray ray, const PointerRaycast& cast) {
  laser_.previousFocusedObject = laser_.currentFocusedObject;
  laser_.origin = ray.origin;
  laser_.direction = ray.direction;
  laser_.isOnHologram = cast.isHit && cast.result && cast.result->object;
  if (laser_.isOnHologram) {
    laser_.position = cast.result->worldPosition;
    laser_.normal = cast.result->worldNormal;
    laser_.distance = cast.result->distance;
    laser_.currentFocusedObject = cast.result->object;
  } else {
    laser_.position = ray.At(kHalfFocusDistance);
    laser_.normal = ray.direction;
    laser_.distance = kHalfFocusDistance;
    laser_.currentFocusedObject = nullptr;
  }
  // A panel's title bar is a collider in the scene, so the interface test alone would miss it.
  isOnUI_ = cast.isUIClosest || (cast.hit.object && cast.hit.object->Tag() == kTitleBarTag);
  if (!laser_.HasChanged()) return;

  if (currentFocusedObjectSource_ == Source::LaserSourced) {
    LeavePrevious();
    EnterCurrent(laser_.currentFocusedObject);
  } else if (isOnUI_ && laser_.previousFocusedObject) {
    LeavePlainHandler();
  }
}

void GazeRayHandler::OnUpdateProximityFocus() {
  const GrabControllerProximityHandler* reach = grabControllerProximityHandler_;
  if (!reach) return;
  proximity_.previousFocusedObject = proximity_.currentFocusedObject;
  proximity_.origin = reach->Origin();
  proximity_.direction = Vec3(0);
  proximity_.isOnHologram = reach->IsHit() && reach->HitTransform();
  // With nothing in reach, the position falls back to the reach's origin and the distance to 5 m.
  proximity_.position = proximity_.isOnHologram ? reach->HitPosition() : proximity_.origin;
  proximity_.distance = proximity_.isOnHologram ? reach->Distance() : kHalfFocusDistance;
  proximity_.currentFocusedObject = proximity_.isOnHologram ? reach->HitTransform() : nullptr;
  if (!proximity_.HasChanged()) return;

  // The exit must come first, because EnterCurrent overwrites the remembered gaze handler.
  LeavePrevious();
  SceneObject* object = proximity_.currentFocusedObject;
  EnterCurrent(object);
  // A gaze handler, which may sit on a parent, takes precedence. The plain enter and exit handlers
  // are sought on the object itself, and just when there is none.
  if (!object || gazeHandler_) return;
  if (auto* enter = object->Get<engine::IPointerEnterHandler>()) enter->OnPointerEnter({});
  exitHandler_ = object->Get<engine::IPointerExitHandler>();
}

void GazeRayHandler::LeavePrevious() {
  // The member is cleared before the call, so a handler that changes the focus from within
  // OnGazeExit does not get a second exit.
  if (IGazeEnterExitHandler* left = std::exchange(gazeHandler_, nullptr))
    left->OnGazeExit(this);
  else
    LeavePlainHandler();
}

void GazeRayHandler::LeavePlainHandler() {
  if (engine::IPointerExitHandler* left = std::exchange(exitHandler_, nullptr)) left->OnPointerExit({});
}

void GazeRayHandler::EnterCurrent(SceneObject* object) {
  if (!object) return;
  gazeHandler_ = object->GetInParents<IGazeEnterExitHandler>();
  if (gazeHandler_) gazeHandler_->OnGazeEnter(this);
}

void GazeRayHandler::ChangeGazeFocusSource(Source source) {
  const bool nearGrabbing = source == Source::ProximitySourced;
  GrabControllerProximityHandler* reach = grabControllerProximityHandler_;
  // Comes before the test for an unchanged source, so asking for near grabbing again can still
  // switch the check on if the pointer was off the first time.
  if (nearGrabbing && reach && IsPointerActive()) reach->SetProximityCheckState(true);
  if (IControllerCanvases* canvases = IControllerCanvases::Instance) canvases->PositionControllerCanvas();
  if (source == currentFocusedObjectSource_) return;
  if (currentFocusedObjectSource_ == Source::ProximitySourced && reach) reach->SetProximityCheckState(false);
  // None leaves the line as it was. Near grabbing hides it and the laser shows it.
  if (source != Source::None) SetPointerVisible(!nearGrabbing);
  // Set before the calls below, so handlers that ask for the focus get the new source's data.
  currentFocusedObjectSource_ = source;

  // Sends an exit to the previous source's target, and an enter to the present one's.
  LeavePrevious();
  // Forgetting the old target makes the next near grab count as a change, even on the same object;
  // otherwise it would get no enter. Proximity focus is entered in a later OnUpdate, the laser's
  // at once.
  proximity_ = {};
  if (source == Source::LaserSourced) EnterCurrent(laser_.currentFocusedObject);
}

void GazeRayHandler::SetGazeVisualsState(bool isVisible) {
  if (currentFocusedObjectSource_ == Source::ProximitySourced && grabControllerProximityHandler_)
    grabControllerProximityHandler_->SetProximityGrabVisibilityState(isVisible);
}

void GazeRayHandler::SetPointerMat(std::shared_ptr<engine::Material> material) {
  rayInteractor_->GetSmoothPointerHandler()->SetPointerMat(std::move(material));
}
void GazeRayHandler::SetPointerLength(float metres) {
  rayInteractor_->SetMaxRayDistance(metres == 0 ? GazeManager::kMaxRayDistance : metres);
}
void GazeRayHandler::SetPointerVisible(bool isVisible) {
  rayInteractor_->GetSmoothPointerHandler()->SetPointerVisible(isVisible);
}

}  // namespace brindlow
