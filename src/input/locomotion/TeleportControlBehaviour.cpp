/*
 * Follows teleport mode: a change event switches the object's children and the optional extra
 * object together, and destruction switches them off.
 */
#include "input/locomotion/TeleportControlBehaviour.h"

#include "engine/data/Fields.h"
#include "input/locomotion/NavigationBehaviour.h"

namespace brindlow {

COMPONENT(TeleportControlBehaviour, FIELD(steamVRTeleporting_))

void TeleportControlBehaviour::OnStart() {
  NavigationBehaviour* navigation = NavigationBehaviour::Instance;
  if (!navigation) return;
  navigation->TeleportModeChange.Add(this, &TeleportControlBehaviour::OnTeleportModeChange);
  // A mode that is already on may raise no further event, so it is applied here.
  if (navigation->IsTeleportActive()) OnTeleportModeChange(true);
}

void TeleportControlBehaviour::OnDestroy() {
  OnTeleportModeChange(false);
}

void TeleportControlBehaviour::OnTeleportModeChange(bool isActive) {
  for (int i = 0; i < Owner().ChildCount(); ++i) Owner().Child(i)->SetActive(isActive);
  if (steamVRTeleporting_) steamVRTeleporting_->SetActive(isActive);
}

}  // namespace brindlow
