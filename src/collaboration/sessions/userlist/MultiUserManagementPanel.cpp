/*
 * Lists the connected remote users and shows a page for the one selected. Connection events add
 * and remove entries in connectedUserEntries_, and entries no longer needed wait in unusedEntries_
 * for the next user. currentClient_ is the user whose page is open, or null while the list shows.
 * A change of presenter or the start of a take-over refreshes the entries and the open page.
 */
#include "collaboration/sessions/userlist/MultiUserManagementPanel.h"

#include "collaboration/sessions/avatars/RemoteUserBehaviour.h"
#include "collaboration/sessions/client/ClientNetworkBehaviour.h"
#include "collaboration/sessions/client/MultiUserConnectionsManager.h"
#include "collaboration/sessions/client/NetworkClientMain.h"
#include "collaboration/sessions/userlist/CommentsPermissionsDropdown.h"
#include "collaboration/sessions/userlist/HostSettings.h"
#include "collaboration/sessions/userlist/RemoteUserManagementPanelEntry.h"
#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "ui/menu/ShowOnHoverBehaviour.h"
#include "ui/panels/PanelPlacement.h"

namespace brindlow {

COMPONENT(MultiUserManagementPanel, BASE(BasePanelBehaviour), FIELD(listPage_).Required(), FIELD(content_).Required(),
          FIELD(noUsersPanel_).Required(), FIELD(hostSettingsBar_).Required(), FIELD(entryTemplate_).Required(),
          FIELD(hostSettings_).Required(), FIELD(userPage_).Required(), FIELD(permissionsDropdown_).Required(),
          FIELD(dropdownArrow_).Required(), FIELD(dropdownHover_).Required(), METHOD(ClearSelectedUser))

void MultiUserManagementPanel::Initialise() {
  InitialisePanel();
  OpenBesideMenu(*this);
  NetworkClientMain& client = *NetworkClientMain::Instance;
  client.OnPresenterStateChange.Add(this, &MultiUserManagementPanel::OnPresenterStateChanged);
  // The event tells of later changes, so the present state is applied by hand.
  OnPresenterStateChanged(client.IsPresenter());
  client.TakeOverBegan.Add(this, &MultiUserManagementPanel::ShowWhoMayHandOver);

  MultiUserConnectionsManager& users = *MultiUserConnectionsManager::Instance;
  // Users who came before the panel are added by the same method as later ones. It ignores a user
  // already listed, so a repeated announcement makes no second entry.
  for (const auto& [id, user] : users.GetCurrentConnections()) OnUserConnected(user);
  users.UserConnected.Add(this, &MultiUserManagementPanel::OnUserConnected);
  users.UserDisconnected.Add(this, &MultiUserManagementPanel::OnUserDisconnected);
  ClearSelectedUser();
  SetPanelIsShowing(false);
}

void MultiUserManagementPanel::OnPresenterStateChanged(bool isHost) {
  isHost_ = isHost;
  ShowWhoMayHandOver();
  hostSettingsBar_->SetActive(isHost);
  if (!isHost) hostSettings_->CloseButtonPressed();
}

bool MultiUserManagementPanel::MayHandOver() const {
  return isHost_ || NetworkClientMain::Instance->IsTakingOver();
}

void MultiUserManagementPanel::ShowWhoMayHandOver() {
  for (const auto& [user, entry] : connectedUserEntries_)
    if (entry) entry->HostStateChanged(MayHandOver());
  // Selecting the same user again rebuilds the page with the new rights, or returns to the list if
  // the remote user is gone. The pointer is passed by value, so it survives the reset of
  // currentClient_ in ClearSelectedUser.
  if (currentClient_) SelectUser(currentClient_);
}

// The list ------------------------------------------------------------------------------------------------

void MultiUserManagementPanel::OnUserConnected(ClientNetworkBehaviour* user) {
  if (!user || !user->RemoteUser() || connectedUserEntries_.contains(user)) return;
  Entry* entry = TakeEntry();
  entry->SetEntryData(*user, MayHandOver());
  connectedUserEntries_[user] = entry;
  noUsersPanel_->SetActive(false);
}

MultiUserManagementPanel::Entry* MultiUserManagementPanel::TakeEntry() {
  // Entries destroyed while they waited are dropped on the way: from null, null, A, three are
  // taken out and A is returned.
  while (!unusedEntries_.empty()) {
    Entry* unused = unusedEntries_.front();
    unusedEntries_.pop_front();
    if (unused) return unused;
  }
  Entry* entry = entryTemplate_->Make(content_)->Get<Entry>();
  // Set once when the entry is made; a reused entry still has it.
  entry->Selected.Set(this, std::bind_front(&MultiUserManagementPanel::SelectUser, this));
  return entry;
}

void MultiUserManagementPanel::OnUserDisconnected(ClientNetworkBehaviour* user) {
  // Takes the mapping out and keeps it for the steps below. A user who was not listed gives an
  // empty one, and nothing changes.
  const auto mapping = connectedUserEntries_.extract(user);
  if (!mapping) return;
  if (user == currentClient_.Get()) ClearSelectedUser();
  // Read after the extraction, so it is already true when the last user leaves.
  noUsersPanel_->SetActive(connectedUserEntries_.empty());
  Entry* entry = mapping.mapped();
  if (!entry) return engine::Log::Error("Unable to locate existing remote user management panel entry");
  entry->ClearEntryData();
  unusedEntries_.emplace_back(entry);
}

// A user's page ---------------------------------------------------------------------------------------------

void MultiUserManagementPanel::SelectUser(ClientNetworkBehaviour* user) {
  // Comes first to unsubscribe from the previous user, whose changes of role would otherwise go on
  // refreshing this page.
  ClearSelectedUser();
  if (!user || !user->RemoteUser()) return;
  currentClient_ = user;
  listPage_->SetActive(false);
  userPage_->SetEntryData(*user, MayHandOver());
  ShowPermission();
  user->RemoteUser()->HostStatusChanged.Add(this, [this](bool) { ShowPermission(); });
}

void MultiUserManagementPanel::ShowPermission() {
  // Needs a selected user with a remote user. SelectUser checks for both, and ClearSelectedUser
  // removes the handler that calls this.
  const bool isUserHost = currentClient_->RemoteUser()->IsRemoteUserHost();
  if (isUserHost) dropdownHover_->HideObjects();
  // Depends on isHost_ and not on MayHandOver: during a take-over this user may hand over the
  // role, but not change permissions.
  dropdownHover_->SetEnabled(isHost_);
  dropdownArrow_->SetActive(isHost_);
  // The presenter is shown with Edit, whatever permission is stored for them.
  permissionsDropdown_->ChangeCommentsPermissionDisplayState(isUserHost ? CommentsPermissions::Edit
                                                                        : currentClient_->UserCommentsPermissions());
}

void MultiUserManagementPanel::ClearSelectedUser() {
  // Also called with nobody selected, as in Initialise, or after the remote user has gone; then
  // there is nothing to unsubscribe from.
  if (currentClient_ && currentClient_->RemoteUser()) currentClient_->RemoteUser()->HostStatusChanged.RemoveAll(this);
  currentClient_ = nullptr;
  userPage_->ClearEntryData();
  listPage_->SetActive(true);
}

void MultiUserManagementPanel::SetCommentsPermissions(CommentsPermissions permissions) {
  if (currentClient_) currentClient_->RemoteUser()->SetUserCommentsPermissions(permissions);
}

}  // namespace brindlow
