#include "guides/ui/GuidesAnimationInterfacePanelBehaviour.h"

#include "engine/data/Fields.h"
#include "guides/ui/GuidesUI.h"

using namespace engine;

namespace brindlow {

COMPONENT(GuidesAnimationInterfacePanelBehaviour, BASE(AnimationInterfacePanelBehaviour))

void GuidesAnimationInterfacePanelBehaviour::SetPanelIsShowing(bool isShowing) {
  Owner().SetActive(isShowing);
  if (isShowing) Owner().SetPosition(GuidesUI::Instance->PanelSpawnPosition());
}

}  // namespace brindlow
