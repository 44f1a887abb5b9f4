#pragma once

#include <deque>
#include <map>
#include <memory>

#include "collaboration/sessions/userlist/ICommentsPermissions.h"
#include "engine/scene/Template.h"
#include "ui/panels/BasePanelBehaviour.h"

namespace brindlow {

class ClientNetworkBehaviour;
class CommentsPermissionsDropdown;
class HostSettings;
class RemoteUserManagementPanelEntry;
class ShowOnHoverBehaviour;

// The floating panel that lists the other users of the session, with a page for each.
class MultiUserManagementPanel : public BasePanelBehaviour, public ICommentsPermissions {
  RECORD(MultiUserManagementPanel);

 public:
  void Initialise();  // it stays hidden until the user calls it from the list of panels
  void SelectUser(ClientNetworkBehaviour* user);
  void ClearSelectedUser();                                               // back to the list
  void SetCommentsPermissions(CommentsPermissions permissions) override;  // of the selected user

 private:
  using Entry = RemoteUserManagementPanelEntry;

  void OnPresenterStateChanged(bool isHost);
  bool MayHandOver() const;
  void ShowWhoMayHandOver();
  void OnUserConnected(ClientNetworkBehaviour* user);
  void OnUserDisconnected(ClientNetworkBehaviour* user);
  Entry* TakeEntry();
  void ShowPermission();

  engine::Ref<engine::SceneObject> listPage_, content_, noUsersPanel_, hostSettingsBar_;
  std::shared_ptr<engine::Template> entryTemplate_;
  engine::Ref<HostSettings> hostSettings_;
  engine::Ref<Entry> userPage_;
  engine::Ref<CommentsPermissionsDropdown> permissionsDropdown_;
  engine::Ref<engine::SceneObject> dropdownArrow_;
  engine::Ref<ShowOnHoverBehaviour> dropdownHover_;

  std::map<const ClientNetworkBehaviour*, engine::Ref<Entry>> connectedUserEntries_;
  std::deque<engine::Ref<Entry>> unusedEntries_;
  engine::Ref<ClientNetworkBehaviour> currentClient_;
  bool isHost_ = false;  // the local user
};

}  // namespace brindlow
