/*
 * Switches the panel's scene object, records whether it shows, and can place it as a pop-up.
 */
#include "guides/ui/GuidesBasePanelVR.h"

#include "engine/data/Fields.h"
#include "guides/ui/GuidesUI.h"

using namespace engine;

namespace brindlow {

FIELDS(GuidesBasePanelVR, METHOD(ShowPanel), METHOD(SetPanelIsShowing), METHOD(ClosePanel), METHOD(SetPanelIsAvailable))

void GuidesBasePanelVR::SetPanelIsShowing(bool isShowing) {
  isShowing_ = isShowing;
  Owner().SetActive(isShowing);
}

void GuidesBasePanelVR::MoveToSpawnPosition() {
  // ClosePanel is empty in this class, so the derived panel decides what closing does.
  GuidesUI::Instance->PlacePopUp(Owner(), [this] { ClosePanel(); });
}

}  // namespace brindlow
