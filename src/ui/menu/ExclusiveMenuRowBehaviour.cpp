/*
 * Passes the state of a row's exclusive toggle to the menu's listeners and to the row's cells, and
 * applies it to the cells again whenever the row unfolds.
 */
#include "ui/menu/ExclusiveMenuRowBehaviour.h"

#include "engine/data/Fields.h"
#include "ui/menu/InteractionMenuRow.h"

namespace brindlow {

COMPONENT(ExclusiveMenuRowBehaviour, BASE(HoverMenuRowBehaviour), METHOD(OnExclusiveRowToggleValueChanged))

void ExclusiveMenuRowBehaviour::OnExclusiveRowToggleValueChanged(bool isOn) {
  // Kept even when no row is linked yet, so that a later Unfold can apply it.
  exclusiveToggleIsOn_ = isOn;
  InteractionMenuRow* row = LinkedMenuRow();
  if (!row) return;
  if (InteractionMenuManager* menu = InteractionMenuManager::Instance)
    menu->ExclusiveMenuRowStateChanged(row->ExclusiveMenuRowType(), isOn);
  row->SetSelectablesCanvasGroupEnabled(isOn);
}

void ExclusiveMenuRowBehaviour::Unfold() {
  HoverMenuRowBehaviour::Unfold();
  LinkedMenuRow()->SetSelectablesCanvasGroupEnabled(exclusiveToggleIsOn_);
}

}  // namespace brindlow
