/*
 * Swaps one visible button for another as options are chosen. Pointing at it opens the popup,
 * whose choice comes back through OnSetOption into SetOption; there the toggle of the chosen
 * button is switched on, and its event runs the action. activeOption_ ties the two together: it is
 * the index of the visible button and the one the popup is told is in use.
 */
#include "ui/popups/MultiOptionMenuBehaviour.h"

#include "engine/data/Fields.h"
#include "engine/ui/Toggle.h"
#include "ui/feedback/ButtonBehaviour.h"
#include "ui/popups/PopupMenuViewModel.h"

using namespace engine;

namespace brindlow {

COMPONENT(MultiOptionMenuBehaviour, FIELD(popupMenu_).Required(), FIELD(buttons_).Required(),
          FIELD(closeTogglesOnMouseOver_), FIELD(activeOption_), METHOD(SetInteractable), METHOD(SetOption),
          METHOD(ShowOptionInactive))
COMPONENT(MenuGroupBehaviour, FIELD(menuButtons_), METHOD(SetMenuState))

namespace {

void TurnOff(Toggle* toggle) {
  if (toggle && toggle->IsOn()) toggle->SetOn(false);
}

}  // namespace

// Null for an index outside the list, such as -1 or 3 with three buttons, so callers needn't check
// activeOption_ first.
ButtonBehaviour* MultiOptionMenuBehaviour::ButtonOf(int option) const {
  return option >= 0 && option < static_cast<int>(buttons_.size()) ? buttons_[option].Get() : nullptr;
}

void MultiOptionMenuBehaviour::OnStart() {
  for (int i = 0; i < static_cast<int>(buttons_.size()); ++i) buttons_[i]->Owner().SetActive(i == activeOption_);
  interactable_ = true;
  popupMenu_->OnSetOption = [menu = Ref(this)](int option) {
    if (menu) menu->SetOption(option);
  };
}

void MultiOptionMenuBehaviour::SetInteractable(bool isInteractable) {
  interactable_ = isInteractable;
  if (ButtonBehaviour* active = ButtonOf(activeOption_)) active->SetInteractable(isInteractable);
}

void MultiOptionMenuBehaviour::OnPointerEnter(const PointerEvent&) {
  if (!interactable_) return;
  if (closeTogglesOnMouseOver_)
    for (Toggle* toggle : closeTogglesOnMouseOver_->ActiveToggles()) {
      // Toggles that belong to this menu's own buttons stay on; the other active ones in the group
      // are switched off.
      const auto isThis = [toggle](const Ref<ButtonBehaviour>& button) { return button->ToggleButton() == toggle; };
      if (std::ranges::none_of(buttons_, isThis)) toggle->SetOn(false);
    }
  popupMenu_->Show(activeOption_);
}

void MultiOptionMenuBehaviour::OnPointerExit(const PointerEvent&) {
  if (interactable_) popupMenu_->Hide(false);
}

void MultiOptionMenuBehaviour::OnPointerClick(const PointerEvent&) {
  if (interactable_) popupMenu_->Hide(false);
}

void MultiOptionMenuBehaviour::SetOption(int option) {
  ButtonBehaviour* chosen = ButtonOf(option);
  if (!chosen) return;
  Toggle* toggle = chosen->ToggleButton();
  if (option == activeOption_) {
    if (toggle) toggle->SetOn(true);
    return;
  }
  ButtonBehaviour* before = ButtonOf(activeOption_);
  chosen->Owner().SetActive(true);
  chosen->Select();
  if (toggle) {  // switched off first, so that it raises its event in any case
    TurnOff(toggle);
    toggle->SetOn(true);
  } else if (before) {
    TurnOff(before->ToggleButton());
  }
  if (before) before->Owner().SetActive(false);
  // Set last, so whatever runs from the toggle above still reads the former option. Going from 0
  // to 2, button 2 is shown and switched on, button 0 is hidden, and only then does ActiveOption
  // give 2.
  activeOption_ = option;
}

void MultiOptionMenuBehaviour::ShowOptionInactive(int option) {
  ButtonBehaviour* before = ButtonOf(activeOption_);
  if (before) TurnOff(before->ToggleButton());
  // The current toggle is already off by now, so an index out of range, or the current one, still
  // clears it and leaves the button in view.
  if (option == activeOption_ || !ButtonOf(option)) return;
  if (before) before->Owner().SetActive(false);
  ButtonOf(option)->Owner().SetActive(true);
  activeOption_ = option;
}

void MultiOptionMenuBehaviour::SetActiveButton(SceneObject* button) {
  for (int i = 0; i < static_cast<int>(buttons_.size()); ++i) {
    if (&buttons_[i]->Owner() != button) continue;
    popupMenu_->Hide(false);
    return SetOption(i);
  }
}

void MenuGroupBehaviour::OnStart() {
  // Menus that are inactive now are found too, so SetMenuState reaches them as well.
  for (MultiOptionMenuBehaviour* menu : Owner().GetAllBelow<MultiOptionMenuBehaviour>(Reach::InactiveToo))
    menus_.emplace_back(menu);
}

void MenuGroupBehaviour::SetMenuState(bool isActive) {
  for (MultiOptionMenuBehaviour* menu : menus_)
    if (menu) menu->SetInteractable(isActive);
  for (ButtonBehaviour* button : menuButtons_)
    if (button) button->SetInteractable(isActive);
}

}  // namespace brindlow
