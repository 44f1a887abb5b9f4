/*
 * Shows the row only in the single-user and multi-user host layout modes, hides it under a menu
 * override, and locks it while the alignment row is on.
 */
#include "layout/editing/menu/MenuRowLayoutArrange.h"

#include "engine/data/Fields.h"

namespace brindlow {

COMPONENT(MenuRowLayoutArrange, BASE(InteractionMenuRow))

void MenuRowLayoutArrange::OnMenuModeChanged(InteractionMenuMode mode) {
  ShowOnlyIn(mode, {InteractionMenuMode::SingleUserLayouts, InteractionMenuMode::MultiUserHostLayouts});
}

void MenuRowLayoutArrange::OnMenuOverrideStateChanged(InteractionMenuOverrideState state) {
  state == InteractionMenuOverrideState::None ? ClearRowOverride() : SetRowActiveState(false);
}

void MenuRowLayoutArrange::OnExclusiveMenuRowStateChanged(brindlow::ExclusiveMenuRowType type, bool isOn) {
  // Inverted: alignment going on locks this row, going off frees it.
  if (type == brindlow::ExclusiveMenuRowType::Alignment) SetRowInteractableState(!isOn);
}

}  // namespace brindlow
