/*
 * Points one controller's ray at panels and at the scene, in two stages. When the devices have
 * moved, PointAtPanels hands the ray to the UI input under this hand's id, or withdraws it.
 * GetCurrentRaycast and its curved variant cast on the scene themselves, and Decide compares their
 * hit with the panel hit that the UI input holds under the same id.
 */
#include "input/pointer/KelvaneXRRayInteractor.h"

#include "engine/data/Fields.h"
#include "engine/devices/Devices.h"
#include "engine/physics/SightRay.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/PanelCollider.h"
#include "engine/ui/UiInput.h"
#include "engine/ui/UserInterface.h"
#include "input/controllers/KelvaneControllerHandler.h"
#include "input/gestures/KelvaneXRController.h"
#include "input/pointer/EventSystemSwitcher.h"
#include "input/pointer/SmoothPointerHandler.h"

namespace brindlow {

using engine::Ray;
using engine::RayHit;
using engine::Vec3;

COMPONENT(KelvaneXRRayInteractor, FIELD(controllerHandler_).Required(), FIELD(xrController_).Required(),
          FIELD(smoothPointerHandler_).Required(), FIELD(rayOriginTransform_).Required(), FIELD(raycastLayerMask_),
          FIELD(maxRayDistance_))

namespace {

constexpr float kNowhere = std::numeric_limits<float>::infinity();
// How deep a panel lies behind the colliders that belong to it, such as that of its title bar.
constexpr float kPanelDepth = 0.05f;

const engine::Canvas* CanvasOf(const RayHit& hit) {
  return hit.object ? hit.object->GetInParents<engine::Canvas>() : nullptr;
}

// Needs both the input module for curved canvases and a canvas that is really bent; a flat canvas
// counts as an ordinary object here.
bool IsOnCurvedCanvas(const RayHit& hit) {
  const EventSystemSwitcher* switcher = EventSystemSwitcher::Instance;
  if (!switcher || switcher->CurrentUIInputModuleType() != EventSystemSwitcher::UIInputModuleType::CurvedCanvas)
    return false;
  const engine::Canvas* canvas = CanvasOf(hit);
  return canvas && canvas->BendRadius() > 0;
}

}  // namespace

void KelvaneXRRayInteractor::OnWake() {
  if (engine::Devices::Exists()) engine::Devices::Get().Moved.Add(this, &KelvaneXRRayInteractor::PointAtPanels);
}

void KelvaneXRRayInteractor::OnDisable() {
  if (engine::UserInterface* interface = engine::UserInterface::Existing()) interface->Input().RemoveRay(RayId());
}

int KelvaneXRRayInteractor::RayId() const {
  return static_cast<int>(HandOf(controllerHandler_->Handedness()));
}

Ray KelvaneXRRayInteractor::CurrentRay() const {
  return {rayOriginTransform_->Position(), rayOriginTransform_->Forward()};
}

void KelvaneXRRayInteractor::PointAtPanels() {
  if (!IsActiveAndEnabled()) return;
  // Comes before the checks, so the pointer keeps up with the hand even when its ray is withdrawn
  // below.
  smoothPointerHandler_->Follow();
  engine::UiInput& input = engine::UiInput::Get();
  const engine::Devices& devices = engine::Devices::Get();
  const engine::ControllerState& state = devices.Current().Controller(HandOf(controllerHandler_->Handedness()));
  if (!smoothPointerHandler_->PointerActive() || !state.isTracked || !state.isPointing || !devices.HasFocus())
    return input.RemoveRay(RayId());
  input.SetRay({.id = RayId(),
                .ray = CurrentRay(),
                .reach = maxRayDistance_,
                .pressed = xrController_->IsUIPressed(),
                .scroll = state.scroll});
}

float KelvaneXRRayInteractor::DistanceToObstacle(const Ray& ray) const {
  const std::optional<RayHit> hit = engine::CastSightRay(ray, maxRayDistance_, raycastLayerMask_);
  if (!hit) return kNowhere;
  // A title bar hit at 2.00 m gives 2.05 m, so its own panel at 2.03 m can still be reached. A
  // wall at 2.00 m stays at 2.00 m and blocks that panel.
  return CanvasOf(*hit) ? hit->distance + kPanelDepth : hit->distance;
}

PointerRaycast KelvaneXRRayInteractor::GetCurrentRaycast() const {
  if (!smoothPointerHandler_->IsPointing()) return {};
  return Decide(engine::CastSightRay(CurrentRay(), maxRayDistance_, raycastLayerMask_));
}

PointerRaycast KelvaneXRRayInteractor::GetCurrentCurvedRaycast(std::span<const Vec3> linePoints) const {
  float travelled = 0;  // along all earlier segments: a panel's distance is measured from the start
  for (size_t i = 1; i < linePoints.size(); ++i) {
    const Vec3 step = linePoints[i] - linePoints[i - 1];
    const float length = glm::length(step);
    // Two equal points have no direction, and the division below would yield NaN.
    if (length <= 0) continue;
    const Ray segment{linePoints[i - 1], step / length};
    if (auto hit = engine::CastSightRay(segment, length, raycastLayerMask_)) {
      // After two segments of 1 m, a hit 0.3 m into the third lies at 2.3 m, which Decide can
      // compare with a panel's distance.
      hit->distance += travelled;
      return Decide(std::move(hit));
    }
    travelled += length;
  }
  return Decide({});
}

PointerRaycast KelvaneXRRayInteractor::Decide(std::optional<RayHit> hit) const {
  const engine::PointerHit& panel = engine::UiInput::Get().Hit(RayId());
  PointerRaycast cast{.isHit = panel || hit};
  if (panel) cast.result = {panel.object, panel.distance, panel.point, panel.normal};

  // Nothing in the scene may beat a canvas that is on top, so the scene's hit gives way to what
  // PanelColliderAt finds for this panel.
  if (panel && panel.canvas->IsOnTop()) hit = engine::PanelColliderAt(panel, CurrentRay(), raycastLayerMask_);
  // With a panel at 1.5 m and a wall at 2 m the panel wins, and cast.hit has no object. At equal
  // distances the scene's hit goes first.
  if (panel && (!hit || panel.distance < hit->distance)) {
    cast.hit.point = panel.point;
    cast.isUIClosest = true;
  } else if (hit && IsOnCurvedCanvas(*hit)) {
    // Only the point is taken over, so a curved canvas looks like a panel to the caller: no object
    // in cast.hit.
    cast.hit.point = hit->point;
    cast.isUIClosest = true;
  } else if (hit) {
    cast.hit = *hit;
    // Replaces the result of a panel that lies behind this object.
    cast.result = {hit->object, hit->distance, hit->point, hit->normal};
  }
  return cast;
}

}  // namespace brindlow
