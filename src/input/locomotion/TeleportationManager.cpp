/*
 * Runs aiming and teleporting as two linked state machines. Between BeginTeleport and EndTeleport,
 * each update samples the arc, casts along it and records whether the hit is a valid target, while
 * the stick sets a facing or a height of arrival. PerformTeleport turns that target, or a given
 * position, into a request for TeleportUser. This fades to black, then queues the request with the
 * provider, whose LocomotionEnded event starts the fade back in and admits the next teleport. An
 * aimed teleport must be performed before EndTeleport, which discards the target and the facing.
 */
#include "input/locomotion/TeleportationManager.h"

#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/LineRenderer.h"
#include "input/locomotion/NavigationBehaviour.h"
#include "input/locomotion/TeleportArc.h"
#include "input/locomotion/TeleportationArea.h"
#include "input/locomotion/TeleportationProvider.h"
#include "input/player/CameraFadeManager.h"
#include "input/pointer/KelvaneXRRayInteractor.h"

namespace brindlow {

using engine::kUp;
using engine::Vec2;
using engine::Vec3;

COMPONENT(TeleportationManager, FIELD(hmdTransform_).Required(), FIELD(navigationBehaviour_).Required(),
          FIELD(cameraFadeManager_).Required(), FIELD(teleportProvider_).Required(),
          FIELD(kelvaneXRRayInteractor_).Required(), FIELD(teleportArc_).Required(), FIELD(pointerRay_).Required(),
          FIELD(teleportRay_).Required(), FIELD(teleportMarker_).Required(),
          FIELD(teleportDirectionPointer_).Required(), FIELD(teleportDirectionTouchpadDeadzone_),
          FIELD(headEndPositionIndicator_).Required(), FIELD(headEndPositionLineRenderer_).Required(),
          FIELD(teleportLineRenderer_).Required(), FIELD(validColorGradient_), FIELD(invalidColorGradient_))

namespace {

constexpr float kDefaultFadeTime = 0.1f;
constexpr float kLeastShownHeightChange = 0.02f;
constexpr std::string_view kScanTag = "Cintoo";
constexpr float kLevelScanNormal = 0.9f;  // a scanned floor's normal has at least this y

// Scan meshes qualify by slope alone, other objects by their TeleportationArea. A normal's y above
// 0.9 means a tilt of less than about 26 degrees, so walls and ceilings of a scan are refused.
bool CheckValidTeleportLocation(const engine::RayHit& hit) {
  if (!hit.object) return false;
  if (hit.object->Tag() == kScanTag) return glm::dot(hit.normal, kUp) > kLevelScanNormal;
  return hit.object->Get<TeleportationArea>() != nullptr;
}

// Ends the curve at the hit, which replaces the first sample lying farther from the last kept
// point than the hit does. With samples at 0, 1 and 2 metres along a line and a hit at 1.4, the
// result is 0, 1, 1.4. Without a hit the whole curve is kept.
std::vector<Vec3> TrimAt(std::span<const Vec3> curve, std::optional<Vec3> hitPoint) {
  std::vector<Vec3> trimmed;
  for (const Vec3& sample : curve) {
    const bool passesHit = hitPoint && !trimmed.empty() &&
                           glm::distance(trimmed.back(), *hitPoint) < glm::distance(trimmed.back(), sample);
    trimmed.push_back(passesHit ? *hitPoint : sample);
    if (passesHit) break;
  }
  return trimmed;
}

}  // namespace

void TeleportationManager::OnWake() {
  headIndicatorSize_ = headEndPositionIndicator_->LocalScale().y / 2;
  teleportProvider_->LocomotionEnded.Add(this, &TeleportationManager::OnLocomotionEnded);
}

// Aiming --------------------------------------------------------------------------------------------

void TeleportationManager::ResetTeleport() {
  chosenHeight_.reset();
  UpdateHeadIndicator();
}

// A height chosen during an earlier aim survives EndTeleport and applies again here, unless
// ResetTeleport was called in between.
void TeleportationManager::BeginTeleport() {
  pointerRay_->SetActive(false);
  teleportRay_->SetActive(true);
  UpdateHeadIndicator();
  teleportLineRenderer_->SetColor(invalidColorGradient_);
  teleportBegun_ = true;
  // Matches the invalid colour set above; OnUpdate changes the colour only when validity changes.
  validTeleport_ = false;
}

void TeleportationManager::EndTeleport() {
  teleportRay_->SetActive(false);
  pointerRay_->SetActive(true);
  teleportMarker_->SetActive(false);
  teleportBegun_ = false;
  teleportLineRenderer_->SetEnabled(false);
  headEndPositionIndicator_->SetActive(false);
  teleportDirectionPointer_->SetActive(false);  // else the next teleport would also turn the user
}

void TeleportationManager::OnUpdate() {
  if (!teleportBegun_) return;
  const std::span<const Vec3> curve = teleportArc_->SamplePoints();
  const PointerRaycast cast = kelvaneXRRayInteractor_->GetCurrentCurvedRaycast(curve);
  // A UI element nearer than the hit blocks the target, so aiming at a panel never teleports to
  // the floor behind it.
  const bool isValid = !cast.isUIClosest && CheckValidTeleportLocation(cast.hit);
  if (isValid) {
    teleportEndLocation_ = cast.hit.point;
    teleportMarker_->SetPosition(teleportEndLocation_);
    // Must follow the marker's move, because the indicator's line starts at the marker's position.
    UpdateHeadIndicator();
  }
  teleportMarker_->SetActive(isValid);
  teleportLineRenderer_->SetEnabled(true);
  teleportLineRenderer_->SetPoints(TrimAt(curve, cast.isHit ? std::optional(cast.hit.point) : std::nullopt));
  if (std::exchange(validTeleport_, isValid) != isValid)
    teleportLineRenderer_->SetColor(isValid ? validColorGradient_ : invalidColorGradient_);
}

void TeleportationManager::UpdateTeleportParameters(Vec2 stick, bool gripHeld) {
  if (!teleportBegun_) return;
  if (!gripHeld) return UpdateDirection(stick);
  // Continues from the bounded height, so pushing on against a limit builds up no excess to undo.
  // A stick at 0.5 and a step of 0.02 add 0.01.
  chosenHeight_ = HeightOfArrival() + stick.y * engine::Clock::Step();
}

// Of the head above the marker. One that was chosen is held within the bounds.
float TeleportationManager::HeightOfArrival() const {
  if (!chosenHeight_) return HeadHeight();
  const float marker = teleportMarker_->Position().y;
  const engine::Bounds& bounds = navigationBehaviour_->MovementBounds();
  // The bounds are world heights, the result is relative to the marker: bounds from 0 to 10 with
  // the marker at 4 allow -4 to 6. A negative height puts the head below the marker.
  return std::max(std::min(*chosenHeight_, bounds.max.y - marker), bounds.min.y - marker);
}

void TeleportationManager::UpdateHeadIndicator() {
  const float height = HeightOfArrival();
  // Without a chosen height the difference is zero and the indicator stays hidden. Once shown, it
  // remains until EndTeleport, even if the height returns to normal.
  if (std::abs(height - HeadHeight()) >= kLeastShownHeightChange) headEndPositionIndicator_->SetActive(true);
  headEndPositionIndicator_->SetLocalPosition({0, height, 0});

  const Vec3 marker = teleportMarker_->Position();
  // Stops the line at the indicator's edge instead of its centre: a height of 1.7 and a half size
  // of 0.1 give 1.6. Inside the indicator the length is zero; copysign below points the line down
  // for negative heights.
  const float lineLength = std::max(std::abs(height) - headIndicatorSize_, 0.0f);
  const Vec3 line[] = {marker, marker + kUp * std::copysign(lineLength, height)};
  headEndPositionLineRenderer_->SetPoints(line);
}

// Pushing forward faces away from where the user stands; pushing right turns that clockwise.
void TeleportationManager::UpdateDirection(Vec2 stick) {
  const bool isPushed = glm::length(stick) > teleportDirectionTouchpadDeadzone_;
  teleportDirectionPointer_->SetActive(isPushed);
  if (!isPushed) return;
  const Vec3 away = engine::Normalized((teleportEndLocation_ - hmdTransform_->Position()) * Vec3(1, 0, 1));
  // The arguments are swapped from the usual y, x so that forward (0, 1) gives 0 degrees, right
  // (1, 0) gives 90 and back (0, -1) gives 180.
  const float degrees = glm::degrees(std::atan2(stick.x, stick.y));
  teleportDirectionPointer_->SetRotation(engine::LookRotation(away) * engine::AngleAxis(degrees, kUp));
}

// Teleporting ---------------------------------------------------------------------------------------

void TeleportationManager::PerformTeleport() {
  if (!HasValidTarget()) return;
  TeleportRequest request{.destinationPosition = teleportEndLocation_};
  // The request holds a floor point, so only the difference from the real head height is added:
  // 2.5 chosen with the head at 1.7 raises the floor by 0.8.
  if (chosenHeight_) request.destinationPosition.y += HeightOfArrival() - HeadHeight();
  // The arrow's visibility doubles as the sign that a facing was chosen; with the stick back in
  // its dead zone no rotation is requested.
  if (teleportDirectionPointer_->IsActive()) request.destinationRotation = teleportDirectionPointer_->Rotation();
  TeleportUser(request, kDefaultFadeTime, kDefaultFadeTime);
}

void TeleportationManager::PerformTeleport(PlayerPositioningType positioningType, Vec3 position,
                                           std::optional<engine::Quat> rotation, std::optional<float> fadeOutTime,
                                           std::optional<float> fadeInTime, bool matchOrientation) {
  TeleportRequest request{.destinationPosition = position};
  // Converts a head position to the floor below it: a head wanted at 3.0 with a head height of 1.7
  // puts the floor at 1.3.
  if (positioningType == PlayerPositioningType::HeadPosition) request.destinationPosition.y -= HeadHeight();
  if (matchOrientation) request.destinationRotation = rotation;
  // Only a given time is halved: 0.6 becomes 0.3, while the default stays 0.1.
  TeleportUser(request, fadeOutTime.value_or(kDefaultFadeTime), fadeInTime ? *fadeInTime / 2 : kDefaultFadeTime);
}

void TeleportationManager::TeleportUser(TeleportRequest request, float fadeOutTime, float fadeInTime) {
  if (isPerformingTeleport_ || !teleportIsAllowed_) return;
  isPerformingTeleport_ = true;
  fadeInTime_ = fadeInTime;
  // Lets the provider notice that the scene has gone by the time the fade is over.
  request.scene = Owner().World().ActiveScene();
  // The request is captured by value because the callback can outlive this call, and the provider
  // is checked because it may be gone by then.
  cameraFadeManager_->FadeToColorOverTime({0, 0, 0, 1}, fadeOutTime, [provider = teleportProvider_, request] {
    if (provider) provider->QueueTeleportRequest(request);
  });
}

void TeleportationManager::OnLocomotionEnded() {
  if (cameraFadeManager_) cameraFadeManager_->FadeToColorOverTime({0, 0, 0, 0}, fadeInTime_);
  if (navigationBehaviour_) navigationBehaviour_->OnTeleportPerformed();
  // Cleared last, so a teleport asked for from within OnTeleportPerformed is still ignored.
  isPerformingTeleport_ = false;
}

}  // namespace brindlow
