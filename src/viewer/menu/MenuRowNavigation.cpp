/*
 * Runs the row of movement tools and the group in which they exclude tools of other rows and
 * panels. Toggles call the installed gesture actions and record whether the row should be reset
 * when the user starts navigating; the gesture manager's event later reads that flag. Mode changes
 * decide whether the row shows, and the group is formed or dissolved along with it.
 */
#include "viewer/menu/MenuRowNavigation.h"

#include "engine/data/Fields.h"
#include "input/gestures/GestureManager.h"
#include "inspection/measuring/MenuRowMeasure.h"
#include "inspection/metadata/MetaDataPanelViewModel.h"
#include "manipulation/box/ManipulationManager.h"
#include "manipulation/materials/SwapMaterialsViewModel.h"
#include "review/comments/panel/CommentsPanel.h"
#include "ui/menu/IMiscellaneousRow.h"
#include "ui/menu/InteractionMenuToggle.h"
#include "web/PreferenceManager.h"

namespace brindlow {

COMPONENT(MenuRowNavigation, BASE(InteractionMenuRow), FIELD(manipulationBoxToggle_), FIELD(activeActionKey_),
          FIELD(activeActionToggles_), METHOD(OnResetScalePressed), METHOD(OnResetOrientationPressed),
          METHOD(OnZoomValueChanged), METHOD(OnRevolveValueChanged), METHOD(OnRotateValueChanged),
          METHOD(OnFollowValueChanged), METHOD(OnManipulationBoxValueChange))

void MenuRowNavigation::Initialise() {
  InteractionMenuRow::Initialise();
  if (!Instance) Instance = this;
  // Taken from Instance, not from this, so a second row doesn't take over the interface.
  IManipulationBoxToggle::Instance = Instance.Get();
}

void MenuRowNavigation::OnStart() {
  InteractionMenuRow::OnStart();
  // Without a gesture manager at this point, the row isn't reset when navigation begins.
  if (GestureManager::Instance) GestureManager::Instance->GestureEnded.Add(this, &MenuRowNavigation::OnGestureEnded);
}

void MenuRowNavigation::OnMenuModeChanged(InteractionMenuMode mode) {
  using enum InteractionMenuMode;
  const bool isShown = ShowOnlyIn(mode, {SingleUserVisualisation, SingleUserExperience, MultiUserHost});
  if (manipulationBoxToggle_)
    manipulationBoxToggle_->SetSelectableActiveState(PreferenceManager::Instance().ShowManipulationBox());
  SetToggleGroup(isShown);
  InteractionMenuRow::OnMenuModeChanged(mode);
}

void MenuRowNavigation::OnExclusiveMenuRowStateChanged(brindlow::ExclusiveMenuRowType type, bool isOn) {
  if (type == brindlow::ExclusiveMenuRowType::Explode) SetRowInteractableState(!isOn);
}

void MenuRowNavigation::SetToggleGroup(bool isWanted) {
  // Acts on changes only. From SingleUserVisualisation to MultiUserHost the wish stays true and
  // nothing happens; on to MultiUserClient it turns false and the group is dissolved.
  if (isWanted == std::exchange(toggleGroupEstablished_, isWanted)) return;
  InteractionMenuManager& menu = *InteractionMenuManager::Instance;
  const auto link = [&](auto* member) {
    if (member && isWanted) member->EstablishActionGroupLinking(activeActionKey_);
    if (member && !isWanted) member->DisbandActionGroupLinking(activeActionKey_);
  };
  // The group is filled with the row's own toggles before others join, and removed below only
  // after they have left. A member that doesn't exist at this moment is skipped.
  if (isWanted) menu.AddToInteractionToggleGroup(activeActionKey_, activeActionToggles_);
  link(IMiscellaneousRow::Instance.Get());
  link(MenuRowMeasure::Instance.Get());
  link(MetaDataPanelViewModel::Instance.Get());
  link(SwapMaterialsViewModel::Instance.Get());
  link(CommentsPanel::Instance.Get());
  if (!isWanted) menu.RemoveInteractionToggleGroup(activeActionKey_);
}

void MenuRowNavigation::OnResetScalePressed() {
  if (actions_.resetScale) actions_.resetScale();
}

void MenuRowNavigation::OnResetOrientationPressed() {
  if (actions_.resetOrientation) actions_.resetOrientation();
}

void MenuRowNavigation::ToggleGesture(const std::function<void(bool)>& action, bool isOn) {
  resetNavigationRow_ = isOn;
  if (action) action(isOn);
}

void MenuRowNavigation::OnGestureEnded(bool enteringNavigation) {
  // Resets only if the last recorded change asked for it: zoom switched on does, zoom switched off
  // doesn't.
  if (enteringNavigation && resetNavigationRow_) ResetRow(false, false);
}

void MenuRowNavigation::OnManipulationBoxValueChange(bool isOn) {
  // The reverse of the gestures: a box that is switched on stays on while the user moves about.
  resetNavigationRow_ = !isOn;
  if (ManipulationManager::Instance) ManipulationManager::Instance->ToggleManipulationVisibility(isOn, false);
}

void MenuRowNavigation::DisableManipulationBoxToggle() {
  if (!manipulationBoxToggle_) return;
  // The toggle is locked in either case, but switched off first if it was on, so it can't be stuck
  // on.
  if (manipulationBoxToggle_->IsOn()) {
    manipulationBoxToggle_->SetToggleState(false, false);
    ResetQuickAction();
  }
  manipulationBoxToggle_->SetInteractable(false);
}

void MenuRowNavigation::EnableManipulationBoxToggle() {
  if (manipulationBoxToggle_) manipulationBoxToggle_->SetInteractable(true);
}

}  // namespace brindlow
