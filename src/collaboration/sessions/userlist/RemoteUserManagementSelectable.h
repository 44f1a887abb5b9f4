#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

// On a button or toggle of the user list: offers it only to the presenter, or only on some kinds of device.
class RemoteUserManagementSelectable : public engine::Component {
  RECORD(RemoteUserManagementSelectable);

 public:
  void HostStateChanged(bool isLocalUserHost);
  void SetSelectableVisibility(bool isAvailable);

 private:
  bool isHostOnly_ = false;
  bool fullyHideButton_ = true;      // else it is only disabled
  int availablePlatformTypes_ = ~0;  // a sum of DeviceManager::PlatformType
};

class RemoteUserManagementButton : public RemoteUserManagementSelectable {
  RECORD(RemoteUserManagementButton);
};

// In no scene yet.
class RemoteUserManagementToggle : public RemoteUserManagementSelectable {
  RECORD(RemoteUserManagementToggle);

 public:
  void SetToggleState(bool isOn);  // raises nothing
};

}  // namespace brindlow
