#pragma once

#include <array>
#include <map>
#include <memory>
#include <vector>

#include "collaboration/sessions/avatars/EasedPose.h"
#include "collaboration/sessions/avatars/IRemoteUser.h"
#include "engine/core/Event.h"
#include "engine/data/Record.h"
#include "engine/scene/Template.h"
#include "engine/ui/PointerEvent.h"
#include "protocol/AvatarData.h"
#include "protocol/CommentsPermissions.h"
#include "shell/RemoteEditQueue.h"

namespace engine {
class Material;
class Sprite;
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

class RemoteUserPointer;

// Another user in full: name badge, head and torso, controllers, pointer and pins. The presenter's click on it hands
// that user the role.
class RemoteUserBehaviour : public engine::Component, public IRemoteUser, public engine::IPointerClickHandler {
  RECORD(RemoteUserBehaviour);

 public:
  engine::Event<bool> HostStatusChanged;  // raised by every SetHostState

  const std::string& UserName() const { return avatarData_.userName; }
  const std::shared_ptr<engine::Sprite>& DevicePlatformSprite() const { return devicePlatformSprite_; }
  bool IsRemoteUserHost() const { return isHost_; }

  void PromoteUserToHost() override;
  void SetUserCommentsPermissions(CommentsPermissions permissions);  // ignored unless the local user presents
  void TeleportToThisUser() override;
  void OnPointerClick(const engine::PointerEvent&) override { PromoteUserToHost(); }

  void SetUserData(const AvatarData& data) override;
  void SetAnchorId(const std::string& id) override { sharedAnchorId_ = id; }
  void SetHostState(bool isHost) override;
  void SetAvatarState(bool isShowing) override;  // controllers and pointer stay
  void SetTargetTransform(engine::Vec3 position, engine::Vec3 rotation) override;
  void SetControllerTransform(engine::Vec3 primaryPosition, engine::Vec3 primaryRotation,
                              engine::Vec3 secondaryPosition, engine::Vec3 secondaryRotation) override;
  void SetPointerTransform(bool transmit, engine::Vec3 position, engine::Vec3 rotation, float length) override;
  // Shows as soon as its part or component is there.
  void CreatePointerPin(const std::string& meshName, int index, engine::Vec3 position, engine::Vec3 rotation,
                        int componentInstanceID) override;
  void DeletePointerPin(int index) override;
  void DeleteAllPins();

  // No caller yet.
  const std::string& SharedAnchorId() const { return sharedAnchorId_; }

 protected:
  void OnWake() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  enum Hand : size_t { kPrimary, kSecondary };
  void MakeBody();
  void MakeControllers(const std::shared_ptr<engine::Material>& clothing);
  void FillBadge();
  bool PlacePin(const std::string& meshName, int index, engine::Vec3 position, engine::Vec3 rotation,
                int componentInstanceID);
  void MoveController(Hand hand, engine::Vec3 position, engine::Vec3 rotation);

  engine::Ref<engine::UiText> avatarName_;
  engine::Ref<engine::SceneObject> hostText_, hostIndicatorImage_;
  engine::Ref<engine::UiImage> devicePlatformImage_, backingPanelImage_;
  engine::Color passiveUserColor_{0, 0, 0, 1}, hostUserColor_{0, 1, 1, 1};
  engine::Ref<engine::SceneObject> avatarContainer_, torsoContainer_;
  std::shared_ptr<engine::Template> maleBody_, femaleBody_;
  std::shared_ptr<engine::Template> capsuleController_;  // for devices whose controllers have no model
  // Primary, then secondary. On waking they are moved out of the user's object, because that follows the head.
  std::vector<engine::Ref<engine::SceneObject>> controllerPlaceholders_;
  engine::Ref<RemoteUserPointer> pointer_;

  AvatarData avatarData_;
  std::shared_ptr<engine::Sprite> devicePlatformSprite_;
  std::shared_ptr<engine::Material> pointerMaterial_;  // in the user's colour
  std::string sharedAnchorId_;
  bool isHost_ = false;
  EasedPose head_;
  std::array<EasedPose, 2> controllers_;
  std::map<int, engine::Ref<engine::SceneObject>> pins_;
  RemoteEditQueue waitingPins_{RemoteEditQueue::kNoLimit};  // until their part has loaded
};

}  // namespace brindlow
