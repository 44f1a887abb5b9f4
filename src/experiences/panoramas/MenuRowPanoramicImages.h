#pragma once

#include "ui/menu/InteractionMenuRow.h"

namespace brindlow {

// The menu's row while a panorama is open. It has no cells.
class MenuRowPanoramicImages : public InteractionMenuRow {
  RECORD(MenuRowPanoramicImages);

 protected:
  void OnMenuModeChanged(InteractionMenuMode mode) override;
};

}  // namespace brindlow
