#include "media/documents/PDFSelectorBehaviour.h"

#include "engine/data/Fields.h"
#include "ui/panels/PanelsManager.h"

namespace brindlow {

COMPONENT(PDFSelectorBehaviour, BASE(BasePanelBehaviour))

void PDFSelectorBehaviour::OnStart() {
  InitialisePanel();
  SetPanelIsShowing(false);
  MovePanelWithMenu(Owner(), true, nullptr);
}

}  // namespace brindlow
