/*
 * Shows another user as a card with a name, a border for the host and a small avatar. User data
 * fills the name and makes the avatar from one of two templates; the host state then changes only
 * the name's style and the border.
 */
#include "collaboration/sessions/avatars/RemoteUserFlexBehaviour.h"

#include "collaboration/sessions/avatars/AvatarDisplayViewModel.h"
#include "collaboration/sessions/avatars/NameStyle.h"
#include "collaboration/sessions/client/NetworkClientMain.h"
#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/net/NetworkBehaviour.h"
#include "protocol/AvatarData.h"

namespace brindlow {

COMPONENT(RemoteUserFlexBehaviour, FIELD(avatarName_).Required(), FIELD(hostBorder_).Required(),
          FIELD(avatarContainer_).Required(), FIELD(maleTemplate_).Required(), FIELD(femaleTemplate_).Required())

void RemoteUserFlexBehaviour::PromoteUserToHost() {
  // Nothing is sent without a client, or if it refuses the handover.
  NetworkClientMain* client = NetworkClientMain::Instance;
  if (client && client->CheckMayHandOver()) client->ChangeHost(engine::NetworkID(&Owner()));
}

void RemoteUserFlexBehaviour::SetTargetTransform(engine::Vec3 position, engine::Vec3 rotation) {
  // Only stores the target; the object doesn't move in this call.
  head_.SetTarget(position, rotation);
}

void RemoteUserFlexBehaviour::SetUserData(const AvatarData& data) {
  avatarName_->SetText(data.userName);
  engine::SceneObject* avatar = (data.isMale ? maleTemplate_ : femaleTemplate_)->Make(avatarContainer_);
  // The template is the same for all users of its kind, so the new avatar's parts and colour are
  // chosen here.
  avatar->Get<AvatarDisplayViewModel>()->ConfigureAvatar(data);
}

void RemoteUserFlexBehaviour::SetHostState(bool isHost) {
  StyleUserName(*avatarName_, isHost);
  hostBorder_->SetActive(isHost);
}

void RemoteUserFlexBehaviour::SetAvatarState(bool isShowing) {
  // Hides only the avatar; name and border aren't touched.
  avatarContainer_->SetActive(isShowing);
}

void RemoteUserFlexBehaviour::LogUnsupported() {
  engine::Log::Error("NOT IMPLEMENTED!");
}

}  // namespace brindlow
