/*
 * Decides whether a button or toggle is offered, from the local user's role and the kind of device
 * in use. HostStateChanged works out the answer and SetSelectableVisibility applies it, by hiding
 * or by disabling.
 */
#include "collaboration/sessions/userlist/RemoteUserManagementSelectable.h"

#include "engine/data/Fields.h"
#include "engine/ui/Toggle.h"
#include "input/player/DeviceManager.h"
#include "ui/feedback/ButtonBehaviour.h"

namespace brindlow {

COMPONENT(RemoteUserManagementSelectable, FIELD(isHostOnly_), FIELD(fullyHideButton_), FIELD(availablePlatformTypes_))
COMPONENT(RemoteUserManagementButton, BASE(RemoteUserManagementSelectable))
COMPONENT(RemoteUserManagementToggle, BASE(RemoteUserManagementSelectable))

void RemoteUserManagementSelectable::HostStateChanged(bool isLocalUserHost) {
  DeviceManager* devices = DeviceManager::Instance;
  const auto type = devices ? devices->GetDevicePlatformType() : std::nullopt;
  // Each bit of the device's type must be in the mask: type 2 with mask 3 leaves 0 and suits, with
  // mask 1 it leaves 2 and doesn't. An unknown type suits.
  const bool suitsDevice = !type || (static_cast<int>(*type) & ~availablePlatformTypes_) == 0;
  SetSelectableVisibility(suitsDevice && (isLocalUserHost || !isHostOnly_));
}

void RemoteUserManagementSelectable::SetSelectableVisibility(bool isAvailable) {
  if (fullyHideButton_)
    Owner().SetActive(isAvailable);
  else
    Owner().Get<ButtonBehaviour>()->SetInteractable(isAvailable);
}

void RemoteUserManagementToggle::SetToggleState(bool isOn) {
  Owner().Get<engine::Toggle>()->SetOnQuietly(isOn);
}

}  // namespace brindlow
