/*
 * Adds the panorama's row at the top of the interaction menu on waking, makes the minimap
 * available, and removes the row on destruction.
 */
#include "experiences/panoramas/InteractionMenuPanoramicManager.h"

#include "engine/data/Fields.h"
#include "experiences/panoramas/MenuRowPanoramicImages.h"
#include "scenes/minimap/MinimapManager.h"

namespace brindlow {

COMPONENT(InteractionMenuPanoramicManager, FIELD(panoramicMenuRow_).Required())

void InteractionMenuPanoramicManager::OnWake() {
  if (InteractionMenuManager* menu = InteractionMenuManager::Instance) {
    menu->AddMenuRowRelativeToTop(panoramicMenuRow_, 0);
    // Sets the mode it already has, to apply it again now that the new row is in.
    menu->SetInteractionMenuMode(menu->InteractionMenuMode());
  }
  if (MinimapManager::Instance) MinimapManager::Instance->SetMinimapAvailability(true);
}

void InteractionMenuPanoramicManager::OnDestroy() {
  if (panoramicMenuRow_) panoramicMenuRow_->RemoveRow(true);
}

}  // namespace brindlow
