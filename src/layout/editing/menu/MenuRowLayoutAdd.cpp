/*
 * Runs a menu row whose content is a component browser in a separate container. The toggle shows
 * or hides both and tells the menu which row has an open panel, while menu modes, the alignment
 * row and overrides decide whether the row can be used.
 */
#include "layout/editing/menu/MenuRowLayoutAdd.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "ui/menu/MenuCell.h"
#include "ui/menu/QuickSelectableHandler.h"

namespace brindlow {

COMPONENT(MenuRowLayoutAdd, BASE(InteractionMenuRow), FIELD(panelContainer_).Required(),
          FIELD(selectModelPanelTransform_).Required(), METHOD(OnAddComponentToggleValueChanged))

void MenuRowLayoutAdd::Initialise() {
  InteractionMenuRow::Initialise();
  if (!Instance) Instance = this;
}

// Ignores its argument. The container needs its own removal, because SetAddPanelAsSibling can move
// it out of the row.
void MenuRowLayoutAdd::RemoveRow(bool) {
  InteractionMenuRow::RemoveRow(true);
  if (panelContainer_) Owner().World().Destroy(panelContainer_);
}

void MenuRowLayoutAdd::HideMenuRow(bool) {
  if (selectModelPanelTransform_) selectModelPanelTransform_->SetActive(false);
  MenuCell::HideTooltip();
}

void MenuRowLayoutAdd::HideDisplayedPanel() {
  HideMenuRow(false);
  // Resets the linked toggle, so it doesn't stay on with its panel closed.
  if (QuickSelectableHandler* slot = LinkedQuickSelectable()) slot->SetExclusiveToggleState(false);
}

void MenuRowLayoutAdd::SetAddComponentPanelActiveState(bool isActive) {
  for (engine::SceneObject* object : {panelContainer_.Get(), selectModelPanelTransform_.Get()})
    if (object) object->SetActive(isActive);
  // Passing null on hiding tells the menu that no row has a panel open.
  if (InteractionMenuManager* menu = InteractionMenuManager::Instance)
    menu->SetCurrentDisplayedPanelRow(isActive ? this : nullptr);
}

void MenuRowLayoutAdd::SetAddPanelAsSibling() {
  if (panelContainer_) panelContainer_->SetParent(Owner().Parent(), engine::KeepPose::Local);
}

void MenuRowLayoutAdd::OnMenuModeChanged(InteractionMenuMode mode) {
  ShowOnlyIn(mode, {InteractionMenuMode::SingleUserLayouts, InteractionMenuMode::MultiUserHostLayouts});
}

void MenuRowLayoutAdd::OnExclusiveMenuRowStateChanged(brindlow::ExclusiveMenuRowType type, bool isOn) {
  if (type == brindlow::ExclusiveMenuRowType::Alignment) SetRowInteractableState(!isOn);
}

void MenuRowLayoutAdd::OnMenuOverrideStateChanged(InteractionMenuOverrideState state) {
  // Ending an override doesn't reopen the panel here.
  if (state == InteractionMenuOverrideState::None) return ClearRowOverride();
  SetRowActiveState(false);
  SetAddComponentPanelActiveState(false);
}

}  // namespace brindlow
