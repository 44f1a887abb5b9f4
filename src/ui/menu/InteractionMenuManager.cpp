#include "ui/menu/InteractionMenuManager.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "input/hints/ControllerTooltipsManager.h"
#include "shell/ApplicationManager.h"
#include "ui/keyboard/KeyboardViewModel.h"
#include "ui/messages/QuestionDialogViewModel.h"

namespace brindlow {

COMPONENT(InteractionMenuManager, FIELD(gridContainer_), FIELD(keyboardVM_), FIELD(questionDialogVM_))

void InteractionMenuManager::OnWake() {
  Initialise();
}

void InteractionMenuManager::Initialise() {
  if (hasInitialised_) return;
  hasInitialised_ = true;
  Instance = this;
  IInteractionMenu::Instance = this;
  if (ControllerTooltipsManager* hints = ControllerTooltipsManager::Instance) hints->LinkInteractionMenuManager(this);
  if (keyboardVM_) ApplicationManager::Instance().SetKeyboardVM(keyboardVM_);
}

void InteractionMenuManager::SetInteractionMenuMode(brindlow::InteractionMenuMode mode) {
  currentMenuMode_ = mode;
  MenuModeChanged(mode);
}

void InteractionMenuManager::SetInteractionMenuModeOverride(InteractionMenuOverrideState state) {
  engine::Log::Info("Enterring Interaction Menu Override State: {}", engine::EnumText(state));
  currentMenuOverrideState_ = state;
  MenuOverrideStateChanged(state);
}

void InteractionMenuManager::SetInteractionMenuActiveState(bool isActive) {
  if (gridContainer_) gridContainer_->SetActive(isActive);
}

}  // namespace brindlow
