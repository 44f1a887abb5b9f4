/*
 * Holds at most one pending teleport and carries it out in the next update. Invalid poses and
 * vanished scenes leave the user in place, but LocomotionEnded is still raised, since the caller
 * waits for it.
 */
#include "input/locomotion/TeleportationProvider.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/devices/XrOrigin.h"
#include "engine/math/Math.h"

namespace brindlow {

using engine::Quat;

COMPONENT(TeleportationProvider)

namespace {

// Destinations also come from files and from other users' computers.
bool IsFinite(const TeleportRequest& request) {
  // A missing rotation counts as finite. One infinite or NaN component makes the length
  // non-finite, so a single test covers them all.
  const Quat rotation = request.destinationRotation.value_or(engine::kNoRotation);
  return std::isfinite(glm::length(request.destinationPosition)) && std::isfinite(glm::length(rotation));
}

}  // namespace

void TeleportationProvider::QueueTeleportRequest(const TeleportRequest& request) {
  // While inactive no update would take up the request, so its end is reported at once.
  if (IsActiveAndEnabled())
    request_ = request;
  else
    LocomotionEnded();
}

void TeleportationProvider::OnUpdate() {
  const std::optional<TeleportRequest> request = std::exchange(request_, std::nullopt);
  if (!request) return;
  // A nonzero key with an empty reference means that a scene was given and has since gone; a zero
  // key means none was given.
  const bool sceneWasLeft = request->scene.Key() != 0 && !request->scene;
  if (!IsFinite(*request))
    engine::Log::Warning("[Teleport] The destination is not a valid pose; staying in place");
  else if (!sceneWasLeft)
    engine::XrOrigin::PlaceUser(request->destinationPosition, request->destinationRotation);
  LocomotionEnded();
}

void TeleportationProvider::OnDisable() {
  // A request still pending would otherwise never be reported as ended.
  if (std::exchange(request_, std::nullopt)) LocomotionEnded();
}

}  // namespace brindlow
