/*
 * Shows the local user's default comment permission whenever this is enabled, and sends a new
 * choice to the server. No copy is kept here, so each opening reads the value afresh from the user
 * object. Without a local user, both directions do nothing.
 */
#include "collaboration/sessions/userlist/HostSettings.h"

#include "collaboration/sessions/client/NetworkClientMain.h"
#include "collaboration/sessions/userlist/CommentsPermissionsDropdown.h"
#include "engine/data/Fields.h"
#include "protocol/UserNetworkBehaviour.h"

namespace brindlow {

COMPONENT(HostSettings, FIELD(permissionsDropdown_).Required(), METHOD(OpenHostSettingsButtonPressed),
          METHOD(CloseButtonPressed))

void HostSettings::OnEnable() {
  if (const UserNetworkBehaviour* user = NetworkClientMain::LocalUser())
    permissionsDropdown_->ChangeCommentsPermissionDisplayState(user->DefaultCommentsPermissions());
}

void HostSettings::SetCommentsPermissions(CommentsPermissions permissions) {
  if (UserNetworkBehaviour* user = NetworkClientMain::LocalUser())
    user->SetDefaultCommentsPermissionsServerRpc(permissions);
}

}  // namespace brindlow
