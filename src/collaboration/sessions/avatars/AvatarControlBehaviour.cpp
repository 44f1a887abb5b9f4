#include "collaboration/sessions/avatars/AvatarControlBehaviour.h"

#include "collaboration/sessions/avatars/IRemoteUser.h"
#include "collaboration/sessions/client/ClientNetworkBehaviour.h"
#include "collaboration/sessions/client/MultiUserConnectionsManager.h"
#include "engine/data/Fields.h"
#include "shell/ApplicationManager.h"
#include "ui/menu/InteractionMenuToggle.h"

namespace brindlow {

COMPONENT(AvatarControlBehaviour, FIELD(avatarToggle_).Required(), METHOD(ShowAvatars))

void AvatarControlBehaviour::OnEnable() {
  const bool areShown = ApplicationManager::Instance().IsShowingAvatars();
  avatarToggle_->SetToggleState(areShown, false);
  SetAvatarState(areShown);
}

// Bound here and not in the scene file: until this component has been enabled, the toggle doesn't have the stored
// state, and a reset of its menu row would overwrite that.
void AvatarControlBehaviour::OnStart() {
  avatarToggle_->SetCanIgnoreResetRequests(true);
  avatarToggle_->Changed.Add(this, &AvatarControlBehaviour::ShowAvatars);
}

void AvatarControlBehaviour::ShowAvatars(bool areShown) {
  ApplicationManager::Instance().SetIsShowingAvatars(areShown);
  SetAvatarState(areShown);
}

void AvatarControlBehaviour::SetAvatarState(bool areShown) {
  const MultiUserConnectionsManager* users = MultiUserConnectionsManager::Instance;
  if (!users) return;
  for (const auto& [id, user] : users->GetCurrentConnections())
    if (IRemoteUser* avatar = user ? user->RemoteUserInterface() : nullptr) avatar->SetAvatarState(areShown);
}

}  // namespace brindlow
