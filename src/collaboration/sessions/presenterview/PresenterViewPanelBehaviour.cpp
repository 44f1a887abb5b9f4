/*
 * Sets up the presenter view's panel and brings it to the user's notice. A wish to show it while
 * it is blocked is kept in mustShow_ and tried again when the menu's override state changes.
 */
#include "collaboration/sessions/presenterview/PresenterViewPanelBehaviour.h"

#include "engine/data/Fields.h"
#include "ui/panels/PanelPlacement.h"

namespace brindlow {

COMPONENT(PresenterViewPanelBehaviour, BASE(BasePanelBehaviour))

void PresenterViewPanelBehaviour::Initialise() {
  if (HasPanelInitialised()) return;
  Instance = this;
  InitialisePanel();
  OpenBesideMenu(*this);
  // The event tells only of later changes, so the current mode is passed in by hand.
  if (InteractionMenuManager* menu = InteractionMenuManager::Instance) {
    menu->MenuModeChanged.Add(this, &PresenterViewPanelBehaviour::OnMenuModeChanged);
    OnMenuModeChanged(menu->InteractionMenuMode());
  }
  SetPanelIsShowing(false);
}

void PresenterViewPanelBehaviour::OnMenuModeChanged(InteractionMenuMode mode) {
  if (IsInSession(mode)) SetPanelIsAvailable(true);
}

void PresenterViewPanelBehaviour::DrawAttention() {
  // While blocked, this leaves the flag set for the next override change; otherwise it clears the
  // flag and shows the panel.
  mustShow_ = IsTempBlocked();
  if (!mustShow_ && !IsShowing()) ShowPanel();
}

void PresenterViewPanelBehaviour::OnInteractionMenuOverrideStateChanged(InteractionMenuOverrideState state) {
  BasePanelBehaviour::OnInteractionMenuOverrideStateChanged(state);
  if (mustShow_) DrawAttention();
}

void PresenterViewPanelBehaviour::DestroyPanel() {
  if (InteractionMenuManager* menu = InteractionMenuManager::Instance) menu->MenuModeChanged.RemoveAll(this);
  BasePanelBehaviour::DestroyPanel();
}

}  // namespace brindlow
