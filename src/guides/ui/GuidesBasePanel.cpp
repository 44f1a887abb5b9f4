/*
 * Ties a pop-up's active state to isShowing_ and keeps a second flag for whether it is available.
 * Closing goes by way of availability, which hides the panel.
 */
#include "guides/ui/GuidesBasePanel.h"

#include "engine/data/Fields.h"
#include "guides/ui/GuidesUI.h"

using namespace engine;

namespace brindlow {

COMPONENT(GuidesBasePanel, METHOD(ShowPanel), METHOD(SetPanelIsShowing), METHOD(ClosePanel),
          METHOD(SetPanelIsAvailable))

void GuidesBasePanel::Initialise() {
  canBeClosed_ = true;
  InitialisePanel();
  SetPanelIsShowing(false);
}

void GuidesBasePanel::SetPanelIsShowing(bool isShowing) {
  isShowing_ = isShowing;
  Owner().SetActive(isShowing);
}

void GuidesBasePanel::MoveToSpawnPosition() {
  // Calls the virtual ClosePanel, so a derived panel's own closing runs when another pop-up takes
  // its place.
  GuidesUI::Instance->PlacePopUp(Owner(), [this] { ClosePanel(); });
}

void GuidesBasePanel::ClosePanel() {
  SetPanelIsAvailable(false);
}

void GuidesBasePanel::SetPanelIsAvailable(bool isAvailable) {
  isAvailable_ = isAvailable;
  if (!isAvailable) SetPanelIsShowing(false);
}

}  // namespace brindlow
