/*
 * Stands for another user where a full avatar is not used. The user's network companion calls it
 * through IRemoteUser, and of those calls it acts on pose, user data, host state and avatar state.
 * The others end in a log call. Received poses are smoothed by head_, which each update carries
 * one step further.
 */
#pragma once

#include <memory>

#include "collaboration/sessions/avatars/EasedPose.h"
#include "collaboration/sessions/avatars/IRemoteUser.h"
#include "engine/data/Record.h"
#include "engine/scene/Template.h"
#include "engine/ui/PointerEvent.h"

namespace engine {
class UiText;
}

namespace brindlow {

// Another user as a name card with a small avatar: no controllers, pointer or pins, and no row in the user list.
class RemoteUserFlexBehaviour : public engine::Component, public IRemoteUser, public engine::IPointerClickHandler {
  RECORD(RemoteUserFlexBehaviour);

 public:
  void PromoteUserToHost() override;
  void OnPointerClick(const engine::PointerEvent&) override { PromoteUserToHost(); }
  void SetTargetTransform(engine::Vec3 position, engine::Vec3 rotation) override;
  void SetUserData(const AvatarData& data) override;
  void SetHostState(bool isHost) override;
  void SetAvatarState(bool isShowing) override;

  // The caller knows just the interface, so these calls reach a card as they reach a full avatar.
  // LogUnsupported is static and can't touch the card's state.
  void SetAnchorId(const std::string&) override { LogUnsupported(); }
  void SetControllerTransform(engine::Vec3, engine::Vec3, engine::Vec3, engine::Vec3) override { LogUnsupported(); }
  void SetPointerTransform(bool, engine::Vec3, engine::Vec3, float) override { LogUnsupported(); }
  void CreatePointerPin(const std::string&, int, engine::Vec3, engine::Vec3, int) override { LogUnsupported(); }
  void DeletePointerPin(int) override { LogUnsupported(); }
  void TeleportToThisUser() override { LogUnsupported(); }

 protected:
  // The parent is what moves, not this object, so the card has to hang below the object that
  // stands for the user.
  void OnUpdate() override { head_.Step(*Owner().Parent()); }

 private:
  static void LogUnsupported();

  engine::Ref<engine::UiText> avatarName_;
  engine::Ref<engine::SceneObject> hostBorder_, avatarContainer_;
  std::shared_ptr<engine::Template> maleTemplate_, femaleTemplate_;
  EasedPose head_;
};

}  // namespace brindlow
