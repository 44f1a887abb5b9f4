/*
 * Tells where the user's head and feet are, and moves the user through engine::XrOrigin. The
 * position methods read the head and player root that OnStart finds, so it must run before them.
 * Direct teleports, faded ones and the device's placement requests all check one permission flag,
 * which SetRotation itself does not. A faded teleport runs the direct one from the callback of the
 * fade to black.
 */
#include "input/player/VQPlayerManager.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/devices/Devices.h"
#include "engine/devices/XrOrigin.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "input/IMenuSummoner.h"
#include "input/player/CameraFadeManager.h"
#include "input/player/VQManager.h"
#include "input/pointer/GazeManager.h"

namespace brindlow {

using engine::Quat;
using engine::Vec3;

COMPONENT(VQPlayerManager)

namespace {
constexpr float kFadeOut = 0.2f;
}  // namespace

void VQPlayerManager::OnStart() {
  Instance = this;
  const GazeManager* rays = GazeManager::Instance;
  const engine::Camera* camera = rays && rays->PlayerCamera() ? rays->PlayerCamera() : engine::Camera::Main();
  if (camera) headTransform_ = &camera->Owner();
  if (const VQManager* headset = VQManager::Instance) playerRootTransform_ = headset->CurrentVRPlayer();
  if (engine::Devices::Exists()) engine::Devices::Get().PlacementAsked.Add(this, &VQPlayerManager::Place);
}

void VQPlayerManager::Place(engine::XrDevice::Placement placement) {
  // Checked here because the recentring branch does not pass through TeleportToPoint.
  if (!MayTeleport()) return;
  if (placement == engine::XrDevice::Placement::Recentre)
    engine::XrOrigin::PlaceUserAgain();
  else
    TeleportToPoint(entry_.position, entry_.rotation, PlayerPositioningType::FeetPosition);
  if (IMenuSummoner* menu = IMenuSummoner::Instance) menu->SummonMenuInFrontOfUser();
}

void VQPlayerManager::SetTeleportIsAllowed(bool isAllowed) {
  if (isAllowed == teleportIsAllowed_) return;
  teleportIsAllowed_ = isAllowed;
  // Sent after the flag is stored, so a listener that asks TeleportIsAllowed gets the new value.
  TeleportIsAllowedStateChanged(isAllowed);
}

Vec3 VQPlayerManager::GetPosition(PlayerPositioningType type) const {
  Vec3 position = headTransform_->Position();
  // The feet are straight below the head, at the root's height: head (1, 1.7, 2) and root height 0
  // give (1, 0, 2).
  if (type == PlayerPositioningType::FeetPosition) position.y = playerRootTransform_->Position().y;
  return position;
}

float VQPlayerManager::GetYRotation() const {
  return headTransform_->Angles().y;
}

void VQPlayerManager::SetRotation(float viewAngle) {
  engine::XrOrigin::PlaceUser(GetPosition(PlayerPositioningType::FeetPosition),
                              engine::AngleAxis(viewAngle, engine::kUp));
}

bool VQPlayerManager::MayTeleport() const {
  if (!teleportIsAllowed_)
    engine::Log::Warning("TeleportToPoint was requested when TeleportIsAllowed is false, return");
  return teleportIsAllowed_;
}

void VQPlayerManager::TeleportToPoint(Vec3 worldPos, PlayerPositioningType type) {
  if (!MayTeleport()) return;
  // A head position is lowered by the head's local height to get the floor point: y 3.0 with a
  // local height of 1.7 gives 1.3.
  if (type == PlayerPositioningType::HeadPosition) worldPos.y -= headTransform_->LocalPosition().y;
  engine::XrOrigin::PlaceUser(worldPos);
}

void VQPlayerManager::TeleportToPoint(Vec3 worldPos, Quat rotation, PlayerPositioningType type) {
  if (!MayTeleport()) return;
  TeleportToPoint(worldPos, type);
  // Takes the yaw alone. SetRotation reads the feet's position anew, so it has to follow the move.
  SetRotation(engine::ToAngles(rotation).y);
}

void VQPlayerManager::TeleportToPointWithFade(Vec3 worldPos, PlayerPositioningType type, float totalFadeTime) {
  FadeAround([=, this] { TeleportToPoint(worldPos, type); }, totalFadeTime);
}

void VQPlayerManager::TeleportToPointWithFade(Vec3 worldPos, Quat rotation, PlayerPositioningType type,
                                              float totalFadeTime) {
  FadeAround([=, this] { TeleportToPoint(worldPos, rotation, type); }, totalFadeTime);
}

void VQPlayerManager::FadeAround(std::function<void()> teleport, float totalFadeTime) {
  // Refuses before the view goes dark. The teleport checks again when it runs, so permission
  // withdrawn during the fade still stops it.
  if (!MayTeleport()) return;
  CameraFadeManager* fade = CameraFadeManager::Instance;
  if (!fade) return teleport();
  fade->FadeToColorOverTime({0, 0, 0, 1}, kFadeOut, [=, self = engine::Ref(this)] {
    // This component may be gone by now. The fade back is started either way, or the view would
    // stay black.
    if (self) teleport();
    if (IMenuSummoner* menu = IMenuSummoner::Instance) menu->SummonMenuInFrontOfUser();
    fade->FadeToColorOverTime({0, 0, 0, 0}, totalFadeTime / 2);
  });
}

void VQPlayerManager::ReturnToFloor() {
  const Vec3 feet = GetPosition(PlayerPositioningType::FeetPosition);
  TeleportToPoint({feet.x, FLOOR_HEIGHT, feet.z}, PlayerPositioningType::FeetPosition);
}

}  // namespace brindlow
