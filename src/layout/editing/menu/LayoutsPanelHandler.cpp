/*
 * Brings the interaction menu back when a layout panel opens, so that the panel isn't left in a
 * hidden menu.
 */
#include "layout/editing/menu/LayoutsPanelHandler.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "ui/menu/InteractionMenuManager.h"

namespace brindlow {

COMPONENT(LayoutsPanelHandler, METHOD(OnLayoutsMessagingPanelShow))

void LayoutsPanelHandler::OnLayoutsMessagingPanelShow() {
  InteractionMenuManager& menu = *InteractionMenuManager::Instance;
  // Fading out counts as hidden, since the menu would soon be gone.
  if (menu.CurrentFadeState() != FadeState::FadingOut && menu.CurrentFadeState() != FadeState::FullyHidden) return;
  engine::Log::Warning("Layout Messaging panel Enabled while Interaction Menu is hidden, summoning now");
  menu.SetMenuActive(true, true);
}

}  // namespace brindlow
