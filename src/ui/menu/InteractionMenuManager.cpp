#include "ui/menu/InteractionMenuManager.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "input/hints/ControllerTooltipsManager.h"
#include "shell/ApplicationManager.h"
#include "ui/keyboard/KeyboardViewModel.h"
#include "ui/messages/ErrorPanelViewModel.h"
#include "ui/messages/ProgressPanelViewModel.h"
#include "ui/messages/QuestionDialogViewModel.h"
#include "ui/tooltips/TooltipManager.h"

namespace brindlow {

COMPONENT(InteractionMenuManager, FIELD(gridContainer_), FIELD(menuDistanceFromCamera_), FIELD(progressPanelVM_),
          FIELD(errorPanelVM_), FIELD(keyboardVM_), FIELD(questionDialogVM_), METHOD(SummonMenuInFrontOfUser))

void InteractionMenuManager::OnWake() {
  Initialise();
}

void InteractionMenuManager::Initialise() {
  if (hasInitialised_) return;
  hasInitialised_ = true;
  Instance = this;
  IInteractionMenu::Instance = this;
  IMenuSummoner::Instance = this;
  if (ControllerTooltipsManager* hints = ControllerTooltipsManager::Instance) hints->LinkInteractionMenuManager(this);
  ApplicationManager& hub = ApplicationManager::Instance();
  if (keyboardVM_) hub.SetKeyboardVM(keyboardVM_);
  if (errorPanelVM_) hub.SetErrorDisplay(errorPanelVM_);
  if (progressPanelVM_) hub.SetProgressIndicator(progressPanelVM_);
}

void InteractionMenuManager::SetInteractionMenuMode(brindlow::InteractionMenuMode mode) {
  if (TooltipManager* tooltips = TooltipManager::Instance) tooltips->HideTooltip();
  currentMenuMode_ = mode;
  MenuModeChanged(mode);
}

void InteractionMenuManager::SetInteractionMenuModeOverride(InteractionMenuOverrideState state) {
  engine::Log::Info("Enterring Interaction Menu Override State: {}", engine::EnumText(state));
  currentMenuOverrideState_ = state;
  MenuOverrideStateChanged(state);
}

void InteractionMenuManager::SummonMenuInFrontOfUser() {
  if (const engine::Camera* camera = engine::Camera::Main())
    Owner().SetPosition(camera->Owner().Position() + camera->Owner().Forward() * menuDistanceFromCamera_);
}

void InteractionMenuManager::SetInteractionMenuActiveState(bool isActive) {
  if (gridContainer_) gridContainer_->SetActive(isActive);
}

}  // namespace brindlow
