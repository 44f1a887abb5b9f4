#include "guides/ui/GuidesBasePanel.h"

#include "engine/data/Fields.h"

using namespace engine;

namespace brindlow {

COMPONENT(GuidesBasePanel, BASE(GuidesBasePanelVR))

void GuidesBasePanel::Initialise() {
  canBeClosed_ = true;
  InitialisePanel();
  SetPanelIsShowing(false);
}

void GuidesBasePanel::ClosePanel() {
  SetPanelIsAvailable(false);
}

void GuidesBasePanel::SetPanelIsAvailable(bool isAvailable) {
  isAvailable_ = isAvailable;
  if (!isAvailable) SetPanelIsShowing(false);
}

}  // namespace brindlow
