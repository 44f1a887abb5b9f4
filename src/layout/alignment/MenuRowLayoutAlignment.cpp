/*
 * Ties the row's exclusive mode to its visibility: whenever the row is removed, the menu mode
 * changes or an override sets in, the linked quick slot is switched off first.
 */
#include "layout/alignment/MenuRowLayoutAlignment.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "ui/menu/QuickSelectableHandler.h"

namespace brindlow {

COMPONENT(MenuRowLayoutAlignment, BASE(InteractionMenuRow))

void MenuRowLayoutAlignment::SetActions() {
  engine::Log::Warning("Setting Actions for MenuRowLayoutAlignment");
}

void MenuRowLayoutAlignment::LeaveExclusiveMode() {
  // A row without a linked quick slot has no exclusive mode to leave.
  if (QuickSelectableHandler* slot = LinkedQuickSelectable()) slot->SetExclusiveToggleState(false);
}

void MenuRowLayoutAlignment::RemoveRow(bool destroyRow) {
  LeaveExclusiveMode();
  InteractionMenuRow::RemoveRow(destroyRow);
}

void MenuRowLayoutAlignment::OnMenuModeChanged(InteractionMenuMode mode) {
  LeaveExclusiveMode();
  ShowOnlyIn(mode, {InteractionMenuMode::SingleUserLayouts, InteractionMenuMode::MultiUserHostLayouts});
}

void MenuRowLayoutAlignment::OnMenuOverrideStateChanged(InteractionMenuOverrideState state) {
  // The end of an override only lifts it from the row; exclusive mode is not switched on again.
  if (state == InteractionMenuOverrideState::None) return ClearRowOverride();
  LeaveExclusiveMode();
  SetRowActiveState(false);
}

}  // namespace brindlow
