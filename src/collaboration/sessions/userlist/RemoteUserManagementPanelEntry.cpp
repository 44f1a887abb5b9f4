/*
 * Fills one entry with a remote user's name, device picture and presenter colours, and passes its
 * button presses on to that user. SetEntryData binds the entry to a user and listens for changes
 * of that user's role; ForgetUser undoes both, so the same entry can serve one user after another.
 * Two roles meet here: the local user's decides which controls are offered, the remote user's own
 * decides the colours and the presenter sign.
 */
#include "collaboration/sessions/userlist/RemoteUserManagementPanelEntry.h"

#include "collaboration/sessions/avatars/RemoteUserBehaviour.h"
#include "collaboration/sessions/client/ClientNetworkBehaviour.h"
#include "collaboration/sessions/userlist/RemoteUserManagementSelectable.h"
#include "engine/data/Fields.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"

namespace brindlow {

COMPONENT(RemoteUserManagementPanelEntry, FIELD(nameText_).Required(), FIELD(deviceImage_).Required(),
          FIELD(backingImage_).Required(), FIELD(passiveColour_), FIELD(presenterColour_),
          FIELD(presenterIndicator_).Required(), FIELD(selectables_), FIELD(spectateToggle_),
          METHOD(OnSelectUserButtonPressed), METHOD(OnSwapHostButtonPressed), METHOD(OnTeleportToUserButtonPressed))

void RemoteUserManagementPanelEntry::SetEntryData(ClientNetworkBehaviour& user, bool isLocalUserHost) {
  // Must come first: an entry that is filled again would otherwise still be recoloured by the
  // previous user's role changes.
  ForgetUser();
  user_ = &user;
  remoteUser_ = user.RemoteUser();
  nameText_->SetText(remoteUser_->UserName());
  deviceImage_->SetSprite(remoteUser_->DevicePlatformSprite());
  deviceImage_->Owner().SetActive(remoteUser_->DevicePlatformSprite() != nullptr);
  HostStateChanged(isLocalUserHost);
  remoteUser_->HostStatusChanged.Add(this, &RemoteUserManagementPanelEntry::RemoteUserHostStatusChanged);
  // Applies the present role at once, since the subscription alone would leave the previous user's
  // colours until the next change.
  RemoteUserHostStatusChanged(remoteUser_->IsRemoteUserHost());
  Owner().SetActive(true);
}

void RemoteUserManagementPanelEntry::ClearEntryData() {
  ForgetUser();
  Owner().SetActive(false);
}

void RemoteUserManagementPanelEntry::ForgetUser() {
  // remoteUser_ is null in an entry that was never filled or is already cleared, so clearing twice
  // does no harm.
  if (remoteUser_) remoteUser_->HostStatusChanged.RemoveAll(this);
  user_ = nullptr;
  remoteUser_ = nullptr;
}

void RemoteUserManagementPanelEntry::RemoteUserHostStatusChanged(bool isHost) {
  backingImage_->SetColor(isHost ? presenterColour_ : passiveColour_);
  presenterIndicator_->SetActive(isHost);
}

void RemoteUserManagementPanelEntry::HostStateChanged(bool isLocalUserHost) {
  for (RemoteUserManagementSelectable* selectable : selectables_) selectable->HostStateChanged(isLocalUserHost);
}

void RemoteUserManagementPanelEntry::SpectateStateChanged(bool isSpectating) {
  if (spectateToggle_) spectateToggle_->SetToggleState(isSpectating);
}

void RemoteUserManagementPanelEntry::OnSelectUserButtonPressed() {
  if (user_) Selected(user_);
}

void RemoteUserManagementPanelEntry::OnSwapHostButtonPressed() {
  if (remoteUser_) remoteUser_->PromoteUserToHost();
}

void RemoteUserManagementPanelEntry::OnTeleportToUserButtonPressed() {
  if (remoteUser_) remoteUser_->TeleportToThisUser();
}

}  // namespace brindlow
