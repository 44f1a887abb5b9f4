/*
 * Shows the row of view buttons in the modes that allow turning the model, provided that the
 * preference permits it, and locks it while the Explode row is on.
 */
#include "viewer/menu/MenuRowViews.h"

#include "engine/data/Fields.h"
#include "web/PreferenceManager.h"

namespace brindlow {

COMPONENT(MenuRowViews, BASE(InteractionMenuRow), METHOD(OnFrontPressed), METHOD(OnBackPressed), METHOD(OnLeftPressed),
          METHOD(OnRightPressed), METHOD(OnTopPressed), METHOD(OnBottomPressed))

void MenuRowViews::Initialise() {
  InteractionMenuRow::Initialise();
  if (!Instance) Instance = this;
}

void MenuRowViews::OnMenuModeChanged(InteractionMenuMode mode) {
  using enum InteractionMenuMode;
  // The preference wins over the mode: when it is off, the row is hidden everywhere.
  if (PreferenceManager::Instance().EnableViewsMenu())
    ShowOnlyIn(mode, {SingleUserVisualisation, SingleUserExperience, MultiUserHost});
  else
    SetRowActiveState(false);
}

void MenuRowViews::OnExclusiveMenuRowStateChanged(brindlow::ExclusiveMenuRowType type, bool isOn) {
  if (type == brindlow::ExclusiveMenuRowType::Explode) SetRowInteractableState(!isOn);
}

}  // namespace brindlow
