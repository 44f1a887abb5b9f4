#pragma once

#include <vector>

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

class ClientNetworkBehaviour;
class RemoteUserBehaviour;
class RemoteUserManagementSelectable;
class RemoteUserManagementToggle;

// One user in the user list, or at the head of that user's page: name, device, role, and what may be done with them.
class RemoteUserManagementPanelEntry : public engine::Component {
  RECORD(RemoteUserManagementPanelEntry);

 public:
  engine::Callback<ClientNetworkBehaviour*> Selected;

  void SetEntryData(ClientNetworkBehaviour& user, bool isLocalUserHost);  // of a user with a full avatar
  void ClearEntryData();                                                  // and hides it
  void HostStateChanged(bool isLocalUserHost);

  void OnSelectUserButtonPressed();
  void OnSwapHostButtonPressed();
  void OnTeleportToUserButtonPressed();

  // No caller yet.
  void SpectateStateChanged(bool isSpectating);

 private:
  void ForgetUser();
  void RemoteUserHostStatusChanged(bool isHost);

  engine::Ref<engine::UiText> nameText_;
  engine::Ref<engine::UiImage> deviceImage_, backingImage_;
  engine::Color passiveColour_{0.5f, 0.5f, 0.5f, 1}, presenterColour_{0, 1, 1, 1};
  engine::Ref<engine::SceneObject> presenterIndicator_;
  std::vector<engine::Ref<RemoteUserManagementSelectable>> selectables_;
  engine::Ref<RemoteUserManagementToggle> spectateToggle_;

  engine::Ref<ClientNetworkBehaviour> user_;
  engine::Ref<RemoteUserBehaviour> remoteUser_;
};

}  // namespace brindlow
