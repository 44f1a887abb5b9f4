/*
 * Shows its menu row in the PanoramicImages mode and hides it in the others.
 */
#include "experiences/panoramas/MenuRowPanoramicImages.h"

#include "engine/data/Fields.h"

namespace brindlow {

COMPONENT(MenuRowPanoramicImages, BASE(InteractionMenuRow))

void MenuRowPanoramicImages::OnMenuModeChanged(InteractionMenuMode mode) {
  ShowOnlyIn(mode, {InteractionMenuMode::PanoramicImages});
}

}  // namespace brindlow
