/*
 * Registers itself as the animation manager's interface panel on start, and puts the former panel
 * back when it is destroyed.
 */
#include "guides/ui/GuidesAnimationInterfacePanel.h"

#include "engine/data/Fields.h"
#include "experiences/animation/AnimationManager.h"
#include "shell/ApplicationManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(GuidesAnimationInterfacePanel, BASE(AnimationInterfacePanel))

void GuidesAnimationInterfacePanel::OnStart() {
  if (AnimationManager* animations = AnimationManager::Instance) {
    // Read before the registration below overwrites it, or DestroyPanel would have nothing to give
    // back.
    layoutsPanel_ = animations->InterfacePanel();
    ApplicationManager::Instance().SetAnimationAvailable(false);
    Initialise(*animations);
    animations->SetAnimationInterfacePanel(this);
  }
  SetPanelIsShowing(false);
}

void GuidesAnimationInterfacePanel::DestroyPanel() {
  // The exchange empties layoutsPanel_, so a second call, such as OnDestroy after an explicit
  // DestroyPanel, doesn't register the old panel again.
  if (AnimationManager* animations = AnimationManager::Instance; animations && layoutsPanel_)
    animations->SetAnimationInterfacePanel(std::exchange(layoutsPanel_, nullptr));
  AnimationInterfacePanel::DestroyPanel();
}

}  // namespace brindlow
