#pragma once

#include <memory>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "input/player/DevicePlatform.h"
#include "web/records/PlatformRecords.h"

namespace engine {
class Material;
class Renderable;
}  // namespace engine

namespace brindlow {

// An avatar's body. Its head turns as the user's does, and it is placed so that its eyes are at the user's. The head
// isn't drawn while the local user's eyes are in it, as after a teleport to that user.
class AvatarNeckTracking : public engine::Component {
  RECORD(AvatarNeckTracking);

 public:
  void SetAvatarParent(engine::SceneObject* head) { avatarParent_ = head; }
  void ShowEyewear(AvatarEyewear eyewear, DevicePlatform device);
  std::shared_ptr<engine::Material> Tint(engine::Color colour);  // gives the torso's own material

 protected:
  void OnLateUpdate() override;

 private:
  engine::SceneObject* HeadsetOf(DevicePlatform device) const;

  engine::Ref<engine::SceneObject> neckBone_, eyeBone_;
  int xOffset_ = 0, yOffset_ = 0, zOffset_ = 0;  // degrees added to the neck's local angles
  engine::Ref<engine::Renderable> torso_;
  engine::Ref<engine::SceneObject> viveModel_, oculusModel_, hololensModel_, indexModel_, glassesModel_;
  engine::Ref<engine::SceneObject> avatarParent_;
};

}  // namespace brindlow
