/*
 * Connects the comments to a shared session. Notices of changed comments from the network client
 * go to the comments panel if there is one, and local changes go out through the local user's
 * behaviour. Selection runs by role: the presenter sets the model's selected component, and the
 * others let their comments follow it. The session's identity is set on waking and cleared on
 * destruction.
 */
#include "collaboration/sessions/scene/CommentsSession.h"
#include "collaboration/sessions/client/MultiUserConnectionsManager.h"
#include "collaboration/sessions/client/NetworkClientMain.h"
#include "collaboration/sessions/lobby/MultiUserGlobals.h"
#include "engine/data/Fields.h"
#include "protocol/UserNetworkBehaviour.h"
#include "review/comments/panel/CommentsPanel.h"
#include "shell/ApplicationManager.h"
#include "shell/ISessionControl.h"
#include "web/SessionIdentity.h"

using namespace engine;

namespace brindlow {

COMPONENT(CommentsSession, FIELD(client_).Required())

void CommentsSession::OnWake() {
  Instance = this;
  SessionIdentity::Set({std::string(MultiUserGlobals::AvatarData().userName), MultiUserGlobals::SessionName()});
  client_->OnNotifyCommentsChanged.Add(this, [] {
    // The panel is looked up at each notice, not captured, since it may come and go while the
    // session lasts.
    if (CommentsPanel::Instance) CommentsPanel::Instance->NotifyCommentsChanged();
  });
  client_->OnNotifyCommentsChangedWithID.Add(this, [](ClientId client, bool hasListingChanged) {
    if (CommentsPanel::Instance) CommentsPanel::Instance->NotifyCommentsChanged(client, hasListingChanged);
  });
  // They may have saved a comment on the way out, after the connection was lost.
  MultiUserConnectionsManager::Instance->UserConnected.Add(this, [](ClientNetworkBehaviour*) {
    if (CommentsPanel::Instance) CommentsPanel::Instance->RefreshCommentsListing(false);
  });
  ApplicationManager::Instance().OnComponentSelected.Set(this, [this](const auto& name) { FollowSelection(name); });
}

void CommentsSession::OnDestroy() {
  SessionIdentity::Set({});
}

bool CommentsSession::CanWriteComments() const {
  // Without a local user the answer is no, here and in the two checks that follow.
  const UserNetworkBehaviour* user = client_->LocalUserBehaviour();
  return user && user->CanWriteComments();
}

bool CommentsSession::CanEditComments() const {
  const UserNetworkBehaviour* user = client_->LocalUserBehaviour();
  return user && user->CanEditComments();
}

bool CommentsSession::IsLocalClient(ClientId client) const {
  const UserNetworkBehaviour* user = client_->LocalUserBehaviour();
  return user && user->OwnerClientId() == client;
}

void CommentsSession::NotifyCommentsChanged(bool hasListingChanged) {
  // The sender's own id goes along with the notice. Without a local user there is nobody to send
  // it, so a changed listing is saved with the session instead; a change that leaves the listing
  // alone is then dropped.
  if (const UserNetworkBehaviour* user = client_->LocalUserBehaviour())
    user->NotifyCommentsChangedServerRpc(user->OwnerClientId(), hasListingChanged);
  else if (hasListingChanged && ISessionControl::Instance)  // nobody else learns of it
    engine::StartRoutine(ISessionControl::Instance->AutoSaveCurrentSession());
}

void CommentsSession::SelectComponent(const std::string& instanceName) {
  // Ignored for anyone but the presenter, so a viewer's click on a comment does not change the
  // shared selection.
  if (client_->IsPresenter() && client_->ModelBehaviour()) client_->ModelBehaviour()->SelectComponent(instanceName);
}

std::string CommentsSession::SelectedComponent() const {
  return client_->ModelBehaviour() ? client_->ModelBehaviour()->SelectedComponent() : "";
}

void CommentsSession::FollowSelection(const std::string& instanceName) {
  CommentsManager* comments = CommentsManager::Instance;
  // The presenter is left out because the selection is the presenter's own; only the others have
  // to follow it.
  if (comments && !client_->IsPresenter()) comments->FollowSelection(instanceName);
}

}  // namespace brindlow
