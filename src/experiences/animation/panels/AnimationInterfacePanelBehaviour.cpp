/*
 * Lets callbacks take over the showing of the floating panel and hear of its end; PanelDestroyed
 * comes after the base class has done its part.
 */
#include "experiences/animation/panels/AnimationInterfacePanelBehaviour.h"

#include "engine/data/Fields.h"

namespace brindlow {

COMPONENT(AnimationInterfacePanelBehaviour, BASE(BasePanelBehaviour))

void AnimationInterfacePanelBehaviour::SetPanelIsShowing(bool isShowing) {
  if (PanelShowing)
    PanelShowing(isShowing);
  else
    BasePanelBehaviour::SetPanelIsShowing(isShowing);
}

void AnimationInterfacePanelBehaviour::DestroyPanel() {
  BasePanelBehaviour::DestroyPanel();
  PanelDestroyed();
}

}  // namespace brindlow
