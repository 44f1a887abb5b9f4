/*
 * Shows or hides its own scene object, and on showing hands it to GuidesUI as a pop-up.
 */
#include "guides/ui/GuidesAnimationInterfacePanelBehaviour.h"

#include "engine/data/Fields.h"
#include "guides/objects/AnimationSceneryManager.h"
#include "guides/ui/GuidesUI.h"

using namespace engine;

namespace brindlow {

COMPONENT(GuidesAnimationInterfacePanelBehaviour, BASE(AnimationInterfacePanelBehaviour))

void GuidesAnimationInterfacePanelBehaviour::SetPanelIsShowing(bool isShowing) {
  Owner().SetActive(isShowing);
  if (!isShowing) return;
  // A direct SetPanelIsShowing(false) doesn't reach the scenery manager; this close function does,
  // after hiding the panel.
  GuidesUI::Instance->PlacePopUp(Owner(), [this] {
    SetPanelIsShowing(false);
    AnimationSceneryManager::Instance->OnAnimationPanelClosed();
  });
}

}  // namespace brindlow
