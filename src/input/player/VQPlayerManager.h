#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/devices/XrDevice.h"
#include "engine/math/Types.h"
#include "input/player/PlayerPositioningType.h"

namespace brindlow {

// Where the user stands and looks, and operations that take them elsewhere. Usable after OnStart.
class VQPlayerManager : public engine::Component {
  RECORD(VQPlayerManager);

 public:
  static inline engine::Ref<VQPlayerManager> Instance;
  static constexpr float FLOOR_HEIGHT = 0;

  engine::Event<bool> TeleportIsAllowedStateChanged;
  bool TeleportIsAllowed() const { return teleportIsAllowed_; }
  void SetTeleportIsAllowed(bool isAllowed);

  engine::SceneObject* HeadTransform() const { return headTransform_; }
  engine::Vec3 GetPosition(PlayerPositioningType type) const;
  float GetYRotation() const;         // where the head looks, degrees in [0, 360)
  void SetRotation(float viewAngle);  // about the head, which keeps its place

  // These warn and do nothing while teleporting is not allowed.
  void TeleportToPoint(engine::Vec3 worldPos, PlayerPositioningType type);
  void TeleportToPoint(engine::Vec3 worldPos, engine::Quat rotation, PlayerPositioningType type);
  // Fades to black in 0.2 s, and back in half of `totalFadeTime`.
  void TeleportToPointWithFade(engine::Vec3 worldPos, PlayerPositioningType type, float totalFadeTime);
  void TeleportToPointWithFade(engine::Vec3 worldPos, engine::Quat rotation, PlayerPositioningType type,
                               float totalFadeTime);
  void ReturnToFloor();
  // Where the key for "back to where I entered" leads: the feet, and the way they face.
  void SetEntry(const engine::Pose& entry) { entry_ = entry; }

 protected:
  void OnStart() override;

 private:
  bool MayTeleport() const;
  void Place(engine::XrDevice::Placement placement);
  void FadeAround(std::function<void()> teleport, float totalFadeTime);

  engine::Ref<engine::SceneObject> headTransform_;
  engine::Ref<engine::SceneObject> playerRootTransform_;
  bool teleportIsAllowed_ = true;
  engine::Pose entry_;
};

}  // namespace brindlow
