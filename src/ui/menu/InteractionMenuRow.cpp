/*
 * Runs one row of the interaction menu: its quick slot, its cells and the fade that folds them.
 * Initialise has to come first, since it finds the parts, lists the cells and subscribes to the
 * menu; OnStart and ShowMenuRow call it themselves. After that the menu's events reset the row or
 * apply its mode again, while pressed cells report back through ChildButtonPressed and
 * ChildTogglePressed, which hand them to the quick slot. The cell that the slot mirrors is read
 * back through QuickAction and can't be used in the row meanwhile.
 */
#include "ui/menu/InteractionMenuRow.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/ui/Layout.h"
#include "ui/menu/HoverMenuRowBehaviour.h"
#include "ui/menu/InteractionMenuRowElement.h"
#include "ui/menu/InteractionMenuToggle.h"
#include "ui/menu/MenuCell.h"
#include "ui/menu/PaletteSelectButton.h"
#include "ui/menu/QuickSelectableHandler.h"

using namespace engine;

namespace brindlow {

COMPONENT(InteractionMenuRow, FIELD(quickSelectable_), FIELD(selectablesParent_),
          FIELD(muteRowWhenQuickSelectableToggleOn_), FIELD(exclusiveMenuRowType_), METHOD(ResetQuickAction))
COMPONENT(MenuRowTransitioning, BASE(InteractionMenuRow))

void InteractionMenuRow::Initialise() {
  // The flag is set before any work, so a call that comes back in while the cells initialise
  // returns at once instead of subscribing twice.
  if (std::exchange(hasInitialised_, true)) return;
  if (!quickSelectable_) quickSelectable_ = Owner().GetBelow<QuickSelectableHandler>(Reach::InactiveToo);
  if (!selectablesParent_) selectablesParent_ = Owner().FindChild("Cells");
  assert(selectablesParent_ && "a menu row is made from the MenuRow template or names its selectablesParent");
  hoverOverBehaviour_ = Owner().Get<HoverMenuRowBehaviour>();
  if (quickSelectable_) quickSelectable_->LinkMenuRow(this);
  if (hoverOverBehaviour_) hoverOverBehaviour_->LinkMenuRow(this);
  UpdateInteractablesList();

  interactionMenuManager_ = InteractionMenuManager::Instance;
  if (!interactionMenuManager_) return;
  InteractionMenuManager& menu = *interactionMenuManager_;
  menu.MenuModeChanged.Add(this, &InteractionMenuRow::OnMenuModeChanged);
  menu.ExclusiveMenuRowStateChanged.Add(this, &InteractionMenuRow::OnExclusiveMenuRowStateChanged);
  menu.MenuOverrideStateChanged.Add(this, &InteractionMenuRow::OnMenuOverrideStateChanged);
  Fade().SetFadeIn(menu.FadeInCurve(), menu.FadeInTime());
  Fade().SetFadeOut(menu.FadeOutCurve(), menu.FadeOutTime());
}

void InteractionMenuRow::OnStart() {
  Initialise();
  // Rows start folded, without a fade, unless their hover behaviour is already muted.
  if (!hoverOverBehaviour_ || !hoverOverBehaviour_->IsMuted()) HideMenuRow(false);
}

// Clears and rebuilds both lists from the direct children, so running it again lists no cell
// twice. A child with both kinds of component counts as a cell, because that is tested first.
void InteractionMenuRow::UpdateInteractablesList() {
  interactionRowSelectables_.clear();
  interactionRowOtherElements_.clear();
  for (SceneObject* child : selectablesParent_->Children()) {
    if (auto* cell = child->Get<InteractionMenuSelectable>()) {
      cell->SetLinkedRow(this);
      interactionRowSelectables_.emplace_back(cell);
      cell->Initialise();
    } else if (auto* element = child->Get<InteractionMenuRowElement>()) {
      interactionRowOtherElements_.emplace_back(element);
      element->Initialise();
    }
  }
}

void InteractionMenuRow::RemoveRow(bool destroyRow) {
  SwitchTogglesOff(false);
  if (!destroyRow) return;
  if (InteractionMenuManager* menu = interactionMenuManager_) {
    menu->MenuModeChanged.RemoveAll(this);
    menu->ExclusiveMenuRowStateChanged.RemoveAll(this);
    menu->MenuOverrideStateChanged.RemoveAll(this);
  }
  Owner().World().Destroy(&Owner());
}

// A copy, as the handlers of a toggle may add or remove cells.
std::vector<InteractionMenuSelectable*> InteractionMenuRow::Cells() const {
  std::vector<InteractionMenuSelectable*> cells;
  for (InteractionMenuSelectable* cell : interactionRowSelectables_)
    if (cell) cells.push_back(cell);
  return cells;
}

CanvasFade& InteractionMenuRow::Fade() const {
  return *selectablesParent_->GetOrAdd<CanvasFade>();
}

QuickSelectableHandler* InteractionMenuRow::LinkedQuickSelectable() const {
  return quickSelectable_;
}

InteractionMenuSelectable* InteractionMenuRow::QuickAction() const {
  return quickSelectable_ ? quickSelectable_->CurrentLinkedQuickSelectable() : nullptr;
}

void InteractionMenuRow::ResetRow(bool isIgnorable, bool clearQuickSelectable) {
  // The slot is emptied first, so a toggle that goes off next is no longer the quick action when
  // its TellRow asks, and its switching off isn't reported to the slot.
  if (clearQuickSelectable && quickSelectable_) quickSelectable_->SetNoQuickAction();
  SwitchTogglesOff(isIgnorable);
}

void InteractionMenuRow::SwitchTogglesOff(bool isIgnorable) {
  for (InteractionMenuSelectable* cell : Cells())
    if (auto* toggle = dynamic_cast<InteractionMenuToggle*>(cell)) toggle->SetToggleState(false, isIgnorable);
}

void InteractionMenuRow::ResetQuickAction() {
  if (quickSelectable_) quickSelectable_->SetNoQuickAction();
}

// Both modes empty the quick slot, but NoInteraction switches every toggle off, while SelectModel
// spares those that ignore resets. Other modes change nothing here.
void InteractionMenuRow::OnMenuModeChanged(InteractionMenuMode mode) {
  if (mode == InteractionMenuMode::NoInteraction) ResetRow(false, true);
  if (mode == InteractionMenuMode::SelectModel) ResetRow(true, true);
}

void InteractionMenuRow::OnExclusiveMenuRowStateChanged(brindlow::ExclusiveMenuRowType, bool) {}

void InteractionMenuRow::OnMenuOverrideStateChanged(InteractionMenuOverrideState state) {
  if (state == InteractionMenuOverrideState::None) ClearRowOverride();
}

void InteractionMenuRow::ClearRowOverride() {
  // Goes through the virtual handler, so a derived row runs its own rules for the mode and not
  // just the reset.
  if (interactionMenuManager_) OnMenuModeChanged(interactionMenuManager_->InteractionMenuMode());
}

bool InteractionMenuRow::ShowOnlyIn(InteractionMenuMode mode, std::initializer_list<InteractionMenuMode> modes) {
  // The row goes off first even if it is to stay visible. Moving from one listed mode to another
  // therefore still switches off the toggles marked to go with the row, then makes it active again
  // and returns true; an unlisted mode stops after the first step and returns false.
  SetRowActiveState(false);
  const bool isShown = std::ranges::find(modes, mode) != modes.end();
  if (isShown) SetRowActiveState(true);
  return isShown;
}

void InteractionMenuRow::ShowMenuRow() {
  Initialise();
  if (Fade().State() != FadeState::FullyVisible || !selectablesParent_->IsActive()) Fade().Show();
  // Runs before the OnShowMenuRow hook, so a panel that the hook opens isn't closed by the same
  // call.
  if (interactionMenuManager_) interactionMenuManager_->HideCurrentDisplayedPanelRow();
  OnShowMenuRow();
}

void InteractionMenuRow::HideMenuRow(bool animate) {
  if (!selectablesParent_) return;
  if (animate)
    Fade().Hide();
  else
    Fade().HideAtOnce();
  MenuCell::HideTooltip();
}

void InteractionMenuRow::SetRowAlwaysOnState(bool isAlwaysOn) {
  if (hoverOverBehaviour_) hoverOverBehaviour_->SetAlwaysOnState(isAlwaysOn);
}

void InteractionMenuRow::SetRowActiveState(bool isActive) {
  SetRowInteractableState(isActive);
  Owner().SetActive(isActive);
}

void InteractionMenuRow::SetRowInteractableState(bool isInteractable) {
  if (quickSelectable_) quickSelectable_->SetInteractableState(isInteractable);
  if (hoverOverBehaviour_) hoverOverBehaviour_->SetMuted(!isInteractable);
  SetAllSelectablesInteractableState(isInteractable);
}

void InteractionMenuRow::SetAllSelectablesInteractableState(bool isInteractable) {
  for (InteractionMenuSelectable* cell : Cells()) {
    // The mirrored cell stays unusable while the slot stands for it: with three cells and the
    // second in the slot, `true` gives on, off, on, and `false` gives off for all three.
    cell->SetInteractable(isInteractable && cell != QuickAction());
    auto* toggle = dynamic_cast<InteractionMenuToggle*>(cell);
    if (!isInteractable && toggle && toggle->SetToggleOffWhenRowTurnedOff()) toggle->SetToggleState(false, false);
  }
  for (InteractionMenuRowElement* element : interactionRowOtherElements_)
    if (element) element->SetInteractable(isInteractable);
}

// The group's opacity belongs to the fade, so each cell is dimmed by itself.
void InteractionMenuRow::SetSelectablesCanvasGroupEnabled(bool isEnabled) {
  selectablesParent_->GetOrAdd<CanvasGroup>()->SetInteractable(isEnabled);
  SetAllSelectablesInteractableState(isEnabled);
  if (isEnabled || !interactionMenuManager_) return;
  for (InteractionMenuSelectable* cell : Cells())
    cell->Owner().Get<CanvasGroup>()->SetAlpha(interactionMenuManager_->RowDisabledAlpha());
}

void InteractionMenuRow::SetAllSelectablesActiveState(bool isActive) {
  for (InteractionMenuSelectable* cell : Cells())
    if (!cell->IsExternallyManaged()) cell->SetSelectableActiveState(isActive);
  // Hiding empties the slot even if it mirrors a cell added by code, which the loop leaves as it
  // was.
  if (!isActive && quickSelectable_) quickSelectable_->SetNoQuickAction();
}

void InteractionMenuRow::SetDimensions(Vec2 cellSize, float spacing) {
  if (auto* layout = Owner().Get<HorizontalLayout>()) layout->SetSpacing(spacing);
  if (auto* grid = selectablesParent_ ? selectablesParent_->Get<GridLayout>() : nullptr) {
    grid->SetCellSize(cellSize);
    grid->SetSpacing(Vec2(spacing));
  }
  if (quickSelectable_) quickSelectable_->SetRectSize(cellSize);
  for (InteractionMenuSelectable* cell : Cells()) cell->SetRectSize(cellSize);
}

void InteractionMenuRow::SetRowColors(const ColorPalette& palette) {
  if (quickSelectable_)
    quickSelectable_->SetColors(palette.QuickSelectBackgroundColor, palette.IconColor, palette.HighlightPositive);
  for (InteractionMenuSelectable* cell : Cells()) {
    if (dynamic_cast<PaletteSelectButton*>(cell)) return;  // from here on cells keep their own colours
    cell->SetColors(palette);
  }
}

void InteractionMenuRow::AddSelectableAtPosition(InteractionMenuSelectable* selectable, int index) {
  selectable->SetIsExternallyManaged(true);
  selectable->SetLinkedRow(this);
  selectable->Owner().SetParent(selectablesParent_, KeepPose::Local);
  // Clamped after SetParent, when the new cell is already counted, so the upper bound is at least
  // 0. With 3 children before, an index of 9 becomes 3, the last place, and -1 becomes 0.
  selectable->Owner().SetSiblingIndex(std::clamp(index, 0, selectablesParent_->ChildCount() - 1));
  if (interactionMenuManager_) selectable->SetColors(interactionMenuManager_->CurrentColorPalette());
  interactionRowSelectables_.emplace_back(selectable);
  selectable->Initialise();
}

void InteractionMenuRow::AddSelectableRelativeToLeft(InteractionMenuSelectable* selectable, int n) {
  AddSelectableAtPosition(selectable, n);
}

void InteractionMenuRow::AddSelectableRelativeToRight(InteractionMenuSelectable* selectable, int n) {
  // The count is taken before the new cell becomes a child. With 4 children and n = 1 the index is
  // 2, which leaves two of the old ones to its right.
  AddSelectableAtPosition(selectable, selectablesParent_->ChildCount() - 1 - n);
}

void InteractionMenuRow::RemoveSelectable(InteractionMenuSelectable* selectable) {
  // The cell leaves the list before its toggle changes, so handlers that run below no longer meet
  // it in Cells(). Switching off and hiding need the living cell, as they tell its listeners and
  // the quick slot; destruction comes last.
  std::erase_if(interactionRowSelectables_, [&](const auto& cell) { return !cell || cell == selectable; });
  if (auto* toggle = dynamic_cast<InteractionMenuToggle*>(selectable)) toggle->SetToggleState(false, false);
  selectable->SetSelectableActiveState(false);
  Owner().World().Destroy(&selectable->Owner());
}

void InteractionMenuRow::ChildButtonPressed(InteractionMenuButton* button) {
  if (quickSelectable_ && button->IsQuickSelectable()) quickSelectable_->SetQuickButton(button);
}

void InteractionMenuRow::ChildTogglePressed(InteractionMenuToggle* toggle, bool) {
  // A toggle that isn't marked as quick selectable still gets through if the slot already mirrors
  // it, so the slot hears of its changes.
  if (quickSelectable_ && (toggle->IsQuickSelectable() || toggle == QuickAction()))
    quickSelectable_->SetQuickToggle(toggle);
}

}  // namespace brindlow
