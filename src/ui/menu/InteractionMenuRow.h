#pragma once

#include <initializer_list>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "ui/menu/InteractionMenuManager.h"

namespace brindlow {

class HoverMenuRowBehaviour;
class InteractionMenuButton;
class InteractionMenuRowElement;
class InteractionMenuSelectable;
class InteractionMenuToggle;
class QuickSelectableHandler;

// A row of the interaction menu: a quick slot, and cells that unfold while a ray is on the row. A feature derives
// from it, says in which modes the row shows, and puts its component into a MenuRow template (docs/menus.md).
class InteractionMenuRow : public engine::Component {
  RECORD(InteractionMenuRow);

 public:
  // The menu calls it whenever it lists or adds the row; only the first call counts. Overrides call it first.
  virtual void Initialise();
  void UpdateInteractablesList();
  virtual void RemoveRow(bool destroyRow);  // switches its toggles off

  QuickSelectableHandler* LinkedQuickSelectable() const;
  InteractionMenuSelectable* QuickAction() const;  // the cell that the quick slot mirrors
  bool MuteRowWhenQuickSelectableOn() const { return muteRowWhenQuickSelectableToggleOn_; }
  brindlow::ExclusiveMenuRowType ExclusiveMenuRowType() const { return exclusiveMenuRowType_; }

  // Switches the toggles off. An ignorable reset leaves those that ignore resets.
  virtual void ResetRow(bool isIgnorable, bool clearQuickSelectable);
  virtual void ResetQuickAction();

  // Folding -----------------------------------------------------------------------------------------
  virtual void ShowMenuRow();
  virtual void HideMenuRow(bool animate);
  // The row showed a panel (SetCurrentDisplayedPanelRow), and another row unfolds.
  virtual void HideDisplayedPanel() { HideMenuRow(false); }
  void SetRowAlwaysOnState(bool isAlwaysOn);

  // A row that is switched off or not interactable switches off the toggles that are marked to go with it.
  void SetRowActiveState(bool isActive);
  void SetRowInteractableState(bool isInteractable);
  void SetAllSelectablesInteractableState(bool isInteractable);
  void SetSelectablesCanvasGroupEnabled(bool isEnabled);
  void SetAllSelectablesActiveState(bool isActive);  // but for those that were added by code
  void ClearRowOverride();                           // applies the menu's mode again

  void SetDimensions(engine::Vec2 cellSize, float spacing);
  void SetRowColors(const ColorPalette& palette);

  // Cells of other features ---------------------------------------------------------------------------
  void AddSelectableAtPosition(InteractionMenuSelectable* selectable, int index);
  void AddSelectableRelativeToRight(InteractionMenuSelectable* selectable, int n);  // 0: before the last cell
  void RemoveSelectable(InteractionMenuSelectable* selectable);                     // and destroys it

  void ChildButtonPressed(InteractionMenuButton* button);
  void ChildTogglePressed(InteractionMenuToggle* toggle, bool isOn);

  // No caller yet.
  void AddSelectableRelativeToLeft(InteractionMenuSelectable* selectable, int n);

 protected:
  void OnStart() override;

  // Resets the row in NoInteraction and SelectModel.
  virtual void OnMenuModeChanged(InteractionMenuMode mode);
  virtual void OnExclusiveMenuRowStateChanged(brindlow::ExclusiveMenuRowType type, bool isOn);
  // Applies the mode again when the override ends.
  virtual void OnMenuOverrideStateChanged(InteractionMenuOverrideState state);
  virtual void OnShowMenuRow() {}

  // Switches the row off, with its toggles, and on again if `mode` is one of `modes`. Tells whether it is.
  bool ShowOnlyIn(InteractionMenuMode mode, std::initializer_list<InteractionMenuMode> modes);
  bool HasInitialised() const { return hasInitialised_; }

 private:
  std::vector<InteractionMenuSelectable*> Cells() const;
  void SwitchTogglesOff(bool isIgnorable);
  CanvasFade& Fade() const;

  // Found in the MenuRow template unless they are given.
  engine::Ref<QuickSelectableHandler> quickSelectable_;
  engine::Ref<engine::SceneObject> selectablesParent_;
  bool muteRowWhenQuickSelectableToggleOn_ = false;  // stays unfolded then, where the site wants persistent rows
  brindlow::ExclusiveMenuRowType exclusiveMenuRowType_ = brindlow::ExclusiveMenuRowType::None;

  engine::Ref<InteractionMenuManager> interactionMenuManager_;
  std::vector<engine::Ref<InteractionMenuSelectable>> interactionRowSelectables_;
  std::vector<engine::Ref<InteractionMenuRowElement>> interactionRowOtherElements_;
  engine::Ref<HoverMenuRowBehaviour> hoverOverBehaviour_;
  bool hasInitialised_ = false;
};

// A row without rules of its own: it shows in every mode.
// In no scene yet.
class MenuRowTransitioning : public InteractionMenuRow {
  RECORD(MenuRowTransitioning);
};

}  // namespace brindlow
