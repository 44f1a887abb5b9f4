/*
 * Decides which of the manipulation tools can be seen, switched and used. Mode and override
 * changes first treat the row as a whole and then correct single toggles from the preferences and
 * from ungroupModeToggleAvailable_. That flag outlives the toggle's visibility, so later changes
 * can restore the right state. The remaining setters let other code move the toggles through
 * Instance.
 */
#include "layout/editing/menu/MenuRowLayoutManipulate.h"

#include "engine/data/Fields.h"
#include "engine/ui/Toggle.h"
#include "layout/editing/panels/IncrementalOptionsViewModel.h"
#include "ui/menu/InteractionMenuToggle.h"
#include "web/PreferenceManager.h"

namespace brindlow {

COMPONENT(MenuRowLayoutManipulate, BASE(InteractionMenuRow), FIELD(grabModeToggle_),
          FIELD(manipulationBoxToggle_).Required(), FIELD(ungroupModeToggle_), FIELD(toolsToggle_),
          FIELD(incrementalMoveToggle_), FIELD(incrementalOptionsVM_).Required(),
          FIELD(componentManipulationToggle_).Required(), FIELD(rootManipulationToggle_).Required())

namespace {

// Show and Switch accept null because some toggles, such as grabModeToggle_ and toolsToggle_, are
// not required fields.
void Show(InteractionMenuToggle* toggle, bool isShown) {
  if (toggle) toggle->SetSelectableActiveState(isShown);
}

void Switch(InteractionMenuToggle* toggle, bool isOn) {
  if (toggle) toggle->SetToggleState(isOn, false);
}

}  // namespace

void MenuRowLayoutManipulate::Initialise() {
  // A repeated call must stop here, or it would reset the ungroup toggle's availability to false.
  if (HasInitialised()) return;
  InteractionMenuRow::Initialise();
  Instance = this;
  SetUngroupModeToggleActiveState(false);
}

float MenuRowLayoutManipulate::IncrementalMoveValue() const {
  return incrementalOptionsVM_ ? incrementalOptionsVM_->IncrementValue() : 0;
}

void MenuRowLayoutManipulate::OnMenuModeChanged(InteractionMenuMode mode) {
  ShowOnlyIn(mode, {InteractionMenuMode::SingleUserLayouts, InteractionMenuMode::MultiUserHostLayouts});
  Show(manipulationBoxToggle_, PreferenceManager::Instance().ShowManipulationBox());
  Show(toolsToggle_, PreferenceManager::Instance().ToolsEnabled());
  Show(ungroupModeToggle_, ungroupModeToggleAvailable_);
}

void MenuRowLayoutManipulate::OnMenuOverrideStateChanged(InteractionMenuOverrideState state) {
  // Everything goes off first, so each branch below only names what it wants back.
  SetAllSelectablesActiveState(false);
  // Only the animation setup hides the row itself; other overrides leave it active, possibly with
  // no selectables showing.
  SetRowActiveState(state != InteractionMenuOverrideState::ComponentAnimationSetup);
  if (state == InteractionMenuOverrideState::None) {
    SetAllSelectablesActiveState(true);
    // The sweep above has switched these two on regardless, so their own conditions are applied
    // again after it.
    Show(ungroupModeToggle_, ungroupModeToggleAvailable_);
    Show(toolsToggle_, PreferenceManager::Instance().ToolsEnabled());
    ClearRowOverride();
  } else if (state == InteractionMenuOverrideState::LayoutComponentManipulationAnalysis) {
    Show(grabModeToggle_, true);
    Show(manipulationBoxToggle_, PreferenceManager::Instance().ShowManipulationBox());
  }
}

void MenuRowLayoutManipulate::OnExclusiveMenuRowStateChanged(brindlow::ExclusiveMenuRowType type, bool isOn) {
  if (type == brindlow::ExclusiveMenuRowType::Alignment) SetRowInteractableState(!isOn);
}

void MenuRowLayoutManipulate::SetUngroupModeToggleActiveState(bool isActive) {
  ungroupModeToggleAvailable_ = isActive;
  // Switched off before it is hidden, or the mode would stay on with no toggle left to end it.
  if (!isActive && ungroupModeToggle_ && ungroupModeToggle_->IsOn()) Switch(ungroupModeToggle_, false);
  Show(ungroupModeToggle_, isActive);
}

void MenuRowLayoutManipulate::SetIncrementalMoveToggleState(bool isOn) {
  Switch(incrementalMoveToggle_, isOn);
}

void MenuRowLayoutManipulate::SetGrabModeToggleState(bool isOn) {
  Switch(grabModeToggle_, isOn);
}

void MenuRowLayoutManipulate::SetManipBoxToggleState(bool isOn) {
  Switch(manipulationBoxToggle_, isOn);
}

void MenuRowLayoutManipulate::ShowRootManipulationChosen() {
  // Set quietly, unlike in ChooseBoxMode, so the pair only displays the choice.
  rootManipulationToggle_->SetOnQuietly(true);
  componentManipulationToggle_->SetOnQuietly(false);
}

void MenuRowLayoutManipulate::ChooseBoxMode(bool isRoot) {
  (isRoot ? rootManipulationToggle_ : componentManipulationToggle_)->SetOn(true);
  (isRoot ? componentManipulationToggle_ : rootManipulationToggle_)->SetOn(false);
}

}  // namespace brindlow
