#pragma once

#include "ui/menu/InteractionMenuButton.h"

namespace brindlow {

// A button in the colours of its own palette, which it gives to the whole menu. Template: MenuPaletteButton.
class PaletteSelectButton : public InteractionMenuButton {
  RECORD(PaletteSelectButton);

 public:
  void OnInteractionMenuButtonPressed() override;

 protected:
  void OnInitialise() override { SetColors(palette_); }

 private:
  ColorPalette palette_;
};

}  // namespace brindlow
