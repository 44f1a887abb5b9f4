#include "input/locomotion/TeleportationProvider.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"

namespace brindlow {

using engine::Quat;
using engine::Vec3;

COMPONENT(TeleportationProvider, FIELD(xrOrigin_).Required(), FIELD(head_).Required())

namespace {

// Destinations also come from files and from other users' computers.
bool IsFinite(const TeleportRequest& request) {
  const Quat rotation = request.destinationRotation.value_or(engine::kNoRotation);
  return std::isfinite(glm::length(request.destinationPosition)) && std::isfinite(glm::length(rotation));
}

Vec3 OnPlane(Vec3 vector, Vec3 normal) {
  return vector - normal * glm::dot(vector, normal);
}

}  // namespace

void TeleportationProvider::QueueTeleportRequest(const TeleportRequest& request) {
  if (IsActiveAndEnabled())
    request_ = request;
  else
    LocomotionEnded();
}

void TeleportationProvider::OnUpdate() {
  const std::optional<TeleportRequest> request = std::exchange(request_, std::nullopt);
  if (!request) return;
  const bool sceneWasLeft = request->scene.Key() != 0 && !request->scene;
  if (!IsFinite(*request))
    engine::Log::Warning("[Teleport] The destination is not a valid pose; staying in place");
  else if (!sceneWasLeft)
    MoveRig(*request);
  LocomotionEnded();
}

void TeleportationProvider::OnDisable() {
  if (std::exchange(request_, std::nullopt)) LocomotionEnded();
}

void TeleportationProvider::MoveRig(const TeleportRequest& request) {
  const Quat rotation = engine::Normalized(request.destinationRotation.value_or(engine::kNoRotation));
  const Vec3 up = rotation * engine::kUp;
  xrOrigin_->SetRotation(engine::FromTo(xrOrigin_->Up(), up) * xrOrigin_->Rotation());
  if (request.destinationRotation) {
    const float degrees = engine::SignedAngle(OnPlane(head_->Forward(), up), rotation * engine::kForward, up);
    xrOrigin_->RotateAround(xrOrigin_->Position(), up, degrees);
  }
  xrOrigin_->SetPosition(request.destinationPosition - OnPlane(head_->Position() - xrOrigin_->Position(), up));
}

}  // namespace brindlow
