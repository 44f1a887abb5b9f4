/*
 * Asks the menu to open the panel tied to this button, and colours the button when the menu or a
 * panel reports which panel is open.
 */
#include "guides/author/menu/HandheldMenuPanelButton.h"

#include "engine/data/Fields.h"
#include "engine/ui/UiImage.h"
#include "guides/author/menu/AuthorMenu.h"
#include "guides/author/menu/IHandheldMenuPanel.h"

using namespace engine;

namespace brindlow {

COMPONENT(HandheldMenuPanelButton, FIELD(menu_).Required(), FIELD(correspondingPanel_).Required(),
          FIELD(buttonImage_).Required(), METHOD(OnPanelButtonPressed))

void HandheldMenuPanelButton::OnPanelButtonPressed() {
  menu_->ShowPanel(*correspondingPanel_);
}

void HandheldMenuPanelButton::PanelOpened(const IHandheldMenuPanel* openedPanel) {
  // Compares identity, so a report about another panel returns this button to its default colour.
  const bool isOwn = openedPanel == correspondingPanel_.Get();
  buttonImage_->SetColor(isOwn ? menu_->SelectedPanelButtonColor() : menu_->DefaultPanelButtonColor());
}

}  // namespace brindlow
