/*
 * A press first runs the ordinary button's handling, then hands palette_ to the menu manager, if
 * there is one, as the current palette.
 */
#include "ui/menu/PaletteSelectButton.h"

#include "engine/data/Fields.h"
#include "ui/menu/InteractionMenuManager.h"

namespace brindlow {

COMPONENT(PaletteSelectButton, BASE(InteractionMenuButton), FIELD(palette_))

void PaletteSelectButton::OnInteractionMenuButtonPressed() {
  InteractionMenuButton::OnInteractionMenuButtonPressed();
  if (InteractionMenuManager* menu = InteractionMenuManager::Instance) menu->SetCurrentColorPalette(palette_);
}

}  // namespace brindlow
