/*
 * Keeps the row's visibility, save buttons and wall toggles in step with the menu's mode and
 * overrides. A mode change decides whether the row shows and then asks CanSave about the save
 * buttons; an override other than None hides the row. Both paths leave wall mode before hiding.
 * Other code reaches the row through Instance, which is set in Initialise.
 */
#include "layout/editing/menu/MenuRowLayoutManage.h"

#include "engine/data/Fields.h"
#include "layoutmodel/LayoutState.h"
#include "media/capture/PanoramicCapture.h"
#include "shell/ExperienceState.h"
#include "ui/menu/InteractionMenuToggle.h"
#include "web/PreferenceManager.h"

namespace brindlow {

COMPONENT(MenuRowLayoutManage, BASE(InteractionMenuRow), FIELD(tabletopViewToggle_).Required(),
          FIELD(layoutSaveOverwriteButton_).Required(), FIELD(layoutSaveAsNewButton_).Required(),
          FIELD(dynamicWallsControls_), FIELD(panoramicCapture_).Required(), METHOD(OnCapture360ImageButtonPressed))

void MenuRowLayoutManage::Initialise() {
  InteractionMenuRow::Initialise();
  Instance = this;
}

// The table top is not reset: it stays on when the presenter changes.
void MenuRowLayoutManage::OnMenuModeChanged(InteractionMenuMode mode) {
  const bool isShown =
      mode == InteractionMenuMode::SingleUserLayouts || mode == InteractionMenuMode::MultiUserHostLayouts;
  if (!isShown) LeaveWallMode();
  SetAllSelectablesActiveState(isShown);
  Owner().SetActive(isShown);
  // Comes after the sweep over all selectables, so that CanSave has the last word on the two save
  // buttons.
  SetSaveState(CanSave());
  for (engine::SceneObject* control : dynamicWallsControls_)
    control->SetActive(PreferenceManager::Instance().EnableDynamicWalls());
}

void MenuRowLayoutManage::OnMenuOverrideStateChanged(InteractionMenuOverrideState state) {
  // Lifting the override does not switch wall mode on again.
  if (state == InteractionMenuOverrideState::None) return ClearRowOverride();
  LeaveWallMode();
  Owner().SetActive(false);
}

// The user can't switch the mode off while the row is hidden.
void MenuRowLayoutManage::LeaveWallMode() {
  // Controls without a toggle, and toggles that are already off, are passed over.
  for (const engine::SceneObject* control : dynamicWallsControls_)
    if (auto* toggle = control->Get<InteractionMenuToggle>(); toggle && toggle->IsOn())
      toggle->SetToggleState(false, false);
}

bool MenuRowLayoutManage::CanSave() {
  // Both must hold: a layout that can be saved still shows no save buttons while the table top is
  // on.
  return LayoutState::Instance().CanBeSaved() && !ExperienceState::Instance().IsTableTop();
}

void MenuRowLayoutManage::SetSaveState(bool isAvailable) {
  layoutSaveOverwriteButton_->SetSelectableActiveState(isAvailable);
  layoutSaveAsNewButton_->SetSelectableActiveState(isAvailable);
}

void MenuRowLayoutManage::SetTabletopViewToggle(bool isOn) {
  // Does nothing when the toggle already agrees, so repeated calls with the same state are
  // harmless.
  if (tabletopViewToggle_->IsOn() != isOn) tabletopViewToggle_->SetToggleState(isOn, false);
}

void MenuRowLayoutManage::SetTabletopViewToggleInteractable(bool isInteractable) {
  tabletopViewToggle_->SetInteractable(isInteractable);
}

void MenuRowLayoutManage::OnCapture360ImageButtonPressed() {
  panoramicCapture_->Capture360Image();
}

}  // namespace brindlow
