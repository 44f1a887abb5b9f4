/*
 * Keeps the message and visibility wanted for each hand and button, and passes them on to the
 * tooltips. Requests are written to controllerTooltipMessageStates_ first and then reach a tooltip
 * through HandlerOf and TooltipOf. Those made before a handler exists are applied when
 * SetControllerTooltipHandler registers it. The user's setting and the overlay menu together give
 * tooltipsEnabled_, which switches the handlers' objects. The navigation hint has its own
 * container, shown while that of the right controller is hidden.
 */
#include "input/hints/ControllerTooltipsManager.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "input/hints/ControllerTooltip.h"
#include "input/hints/ControllerTooltipHandler.h"
#include "shell/ApplicationManager.h"
#include "shell/TrueOrFalse.h"

namespace brindlow {

COMPONENT(ControllerTooltipsManager, FIELD(rotateViewRight_), FIELD(cycleNavigationMode_),
          FIELD(pointerTriggerDefault_), FIELD(rotateViewLeft_), FIELD(menuTriggerDefault_),
          FIELD(hintTooltipsContainer_), FIELD(navigationModeHint_))

void ControllerTooltipsManager::OnWake() {
  // Handlers find the manager through this pointer in their Initialise and don't register while it
  // is null, so this has to run first.
  Instance = this;
  IControllerHints::Instance = this;
}

void ControllerTooltipsManager::OnStart() {
  SetControllerTooltipsEnabled(ApplicationManager::Instance().ControllerTooltipsEnabled());
}

ControllerTooltipsManager::State& ControllerTooltipsManager::StateOf(ControllerHandedness hand,
                                                                     ControllerTooltipType button) {
  return controllerTooltipMessageStates_[hand][button];
}

ControllerTooltipHandler* ControllerTooltipsManager::HandlerOf(ControllerHandedness hand) const {
  switch (hand) {
    case ControllerHandedness::Left:
      return leftControllerTooltipHandler_;
    case ControllerHandedness::Right:
      return rightControllerTooltipHandler_;
    default:
      // For a hand that is neither left nor right, callers still store the state but have no
      // tooltip to update.
      return nullptr;
  }
}

ControllerTooltip* ControllerTooltipsManager::TooltipOf(const ControllerTooltipHandler* handler,
                                                        ControllerTooltipType button) {
  // Null stands for a missing handler as well as for a tooltip that the handler lacks, so callers
  // need only one check.
  if (!handler) return nullptr;
  switch (button) {
    case ControllerTooltipType::Trigger:
      return handler->Trigger();
    case ControllerTooltipType::Grip:
      return handler->Grip();
    case ControllerTooltipType::DirectionalInput:
      return handler->DirectionalInput();
    case ControllerTooltipType::MenuButton:
      return handler->MenuButton();
    case ControllerTooltipType::AdditionalButton:
      return handler->AdditionalButton();
    default:
      return nullptr;
  }
}

// Messages ------------------------------------------------------------------------------------------

void ControllerTooltipsManager::SetControllerTooltipMessage(ControllerHandedness hand, ControllerTooltipType button,
                                                            Message message, bool isDefaultMessage) {
  State& state = StateOf(hand, button);
  // Copied, not moved, because the default below may still take the message.
  state.TooltipMessage = message;
  state.IsDefaultMessage = isDefaultMessage;
  if (isDefaultMessage) state.DefaultTooltipMessage = std::move(message);
  // A new message also turns the tooltip on. A caller that wants it hidden has to say so
  // afterwards, as OnMenuModeChanged does.
  state.IsActive = true;
  UpdateControllerTooltipMessage(hand, button);
}

void ControllerTooltipsManager::RestoreDefaultControllerTooltipMessage(ControllerHandedness hand,
                                                                       ControllerTooltipType button) {
  State& state = StateOf(hand, button);
  // Null makes UpdateControllerTooltipMessage fall back to the default that the tooltip itself
  // holds.
  state.TooltipMessage = nullptr;
  state.IsDefaultMessage = false;
  const Message& standing = state.DefaultTooltipMessage;
  // With no default text there is nothing left to show. Otherwise IsActive keeps its value, so
  // restoring doesn't reveal a tooltip that was switched off.
  if (!standing || (standing->Title().empty() && standing->Body().empty())) state.IsActive = false;
  UpdateControllerTooltipMessage(hand, button);
}

void ControllerTooltipsManager::ClearDefaultControllerTooltipMessage(ControllerHandedness hand,
                                                                     ControllerTooltipType button) {
  // The default is held twice, here and in the tooltip, and both go. The text on show stays until
  // the next message or restore.
  StateOf(hand, button).DefaultTooltipMessage = nullptr;
  if (ControllerTooltip* tooltip = TooltipOf(HandlerOf(hand), button)) tooltip->ClearDefaultMessage();
}

void ControllerTooltipsManager::UpdateControllerTooltipMessage(ControllerHandedness hand,
                                                               ControllerTooltipType button) {
  ControllerTooltip* tooltip = TooltipOf(HandlerOf(hand), button);
  if (!tooltip) return;
  const State& state = StateOf(hand, button);
  if (state.TooltipMessage)
    tooltip->SetMessage(*state.TooltipMessage, state.IsDefaultMessage);
  else
    tooltip->RestoreDefaultMessage();
  // Has to come last: SetMessage shows the tooltip, and RestoreDefaultMessage may do so, even when
  // IsActive is false.
  tooltip->SetTooltipActive(state.IsActive);
}

void ControllerTooltipsManager::SetControllerTooltipActiveState(ControllerHandedness hand, ControllerTooltipType button,
                                                                bool isActive) {
  StateOf(hand, button).IsActive = isActive;
  if (ControllerTooltip* tooltip = TooltipOf(HandlerOf(hand), button)) tooltip->SetTooltipActive(isActive);
}

// Showing and hiding ----------------------------------------------------------------------------------

void ControllerTooltipsManager::SetControllerTooltipVisibilityOverride(ControllerHandedness hand, bool isVisible) {
  // Acts on the handler's whole object; the states of the single buttons stay as they are and
  // count again when it returns.
  if (ControllerTooltipHandler* handler = HandlerOf(hand)) handler->Owner().SetActive(isVisible);
}

void ControllerTooltipsManager::SetControllerTooltipsEnabled(bool isEnabled) {
  tooltipsEnabled_ = isEnabled && !overlayMenuIsOpen_;  // the menu has the setting itself
  // Both handlers are switched before the hint container, whose state depends on the right
  // handler's container, which the handler hides when it is disabled.
  SetControllerTooltipVisibilityOverride(ControllerHandedness::Right, tooltipsEnabled_);
  SetControllerTooltipVisibilityOverride(ControllerHandedness::Left, tooltipsEnabled_);
  // The mode's name stands where the thumbstick's own tooltip does, which tells it too.
  ShowHintContainer(!rightControllerTooltipHandler_ || !rightControllerTooltipHandler_->TooltipContainerActive());
}

void ControllerTooltipsManager::ShowHintContainer(bool isShown) {
  if (hintTooltipsContainer_) hintTooltipsContainer_->SetActive(isShown);
}

void ControllerTooltipsManager::CorrectControllerTooltipState(ControllerHandedness hand, bool controllerActive) {
  if (ControllerTooltipHandler* handler = HandlerOf(hand)) handler->CorrectControllerTooltipState(controllerActive);
  // The navigation hint is tied to the right hand, so the left one never touches it.
  if (hand != ControllerHandedness::Right || !controllerActive || !navigationModeHint_) return;
  // Replaces whatever time the hint had left: it goes one second from now, while its origin node
  // is hidden at once.
  navigationModeHint_->DisableAfterElapsedTime(1);
  navigationModeHint_->EnsureNodeDisabled();
}

void ControllerTooltipsManager::DisplayNavigationModeHint(const std::string& text, float seconds) {
  if (!navigationModeHint_) return;
  // With false the text doesn't become the hint's default.
  navigationModeHint_->SetMessage(text, "", false);
  // The time starts anew with each text: a second one shown after 1 of 3 seconds still gets its
  // full 3.
  navigationModeHint_->DisableAfterElapsedTime(seconds);
}

void ControllerTooltipsManager::SetNavigationTooltipVisibility(bool isVisible) {
  engine::Log::Error("In SetNavigationTooltipVisibility, with visible = {}", TrueOrFalse(isVisible));
}

// Menus -------------------------------------------------------------------------------------------------

void ControllerTooltipsManager::LinkInteractionMenuManager(IMenuModes* menu) {
  // Only later changes arrive; the mode at the time of linking isn't read. The menu must not be
  // null.
  menu->MenuModeChanged.Add(this, &ControllerTooltipsManager::OnMenuModeChanged);
}
void ControllerTooltipsManager::LinkOverlayMenuManager(IOverlayMenu* menu) {
  menu->OverlayMenuActiveStateChanged.Add(this, &ControllerTooltipsManager::OnOverlayMenuActiveStateChanged);
}

void ControllerTooltipsManager::OnMenuModeChanged(InteractionMenuMode mode) {
  currentInterfaceMode_ = mode;
  // Setting the message turns the tooltip on, so the mode without interaction has to switch it off
  // after this, not before.
  SetControllerTooltipMessage(ControllerHandedness::Left, ControllerTooltipType::Trigger, menuTriggerDefault_, true);
  if (mode == InteractionMenuMode::NoInteraction)
    SetControllerTooltipActiveState(ControllerHandedness::Left, ControllerTooltipType::Trigger, false);
}

void ControllerTooltipsManager::OnOverlayMenuActiveStateChanged(bool isOpen) {
  // Stored first, because SetControllerTooltipsEnabled reads it. With the setting on, opening
  // gives true && !true = false, and closing gives true again. The setting is asked for afresh,
  // since it can be changed in the menu.
  overlayMenuIsOpen_ = isOpen;
  SetControllerTooltipsEnabled(ApplicationManager::Instance().ControllerTooltipsEnabled());
}

void ControllerTooltipsManager::OnTooltipsContainerActiveStateChanged(bool isShown) {
  ShowHintContainer(!isShown);
}

void ControllerTooltipsManager::SetControllerTooltipHandler(ControllerTooltipHandler* handler,
                                                            ControllerHandedness hand) {
  // Writes straight to the tooltip and leaves controllerTooltipMessageStates_ alone, so these
  // texts give way to messages applied by the loop at the end.
  const auto setDefault = [](ControllerTooltip* tooltip, const Message& message) {
    if (tooltip && message) tooltip->SetMessage(*message, true);
  };
  if (hand == ControllerHandedness::Left) {
    leftControllerTooltipHandler_ = handler;
    setDefault(handler->AdditionalButton(), rotateViewLeft_);
  } else if (hand == ControllerHandedness::Right) {
    rightControllerTooltipHandler_ = handler;
    setDefault(handler->AdditionalButton(), rotateViewRight_);
    setDefault(handler->MenuButton(), cycleNavigationMode_);
    setDefault(handler->Trigger(), pointerTriggerDefault_);
    if (navigationModeHint_) {
      // Must precede SetNavigationHint: Initialise hides the origin node, which linking then shows
      // again if there is a thumbstick point. The other way round the node would stay hidden.
      navigationModeHint_->Initialise();
      handler->SetNavigationHint(navigationModeHint_);
    }
    // Only the right handler is listened to, because the hint takes the place of its thumbstick
    // tooltip.
    handler->TooltipsContainerActiveStateChanged.Add(this,
                                                     &ControllerTooltipsManager::OnTooltipsContainerActiveStateChanged);
  }
  // Catches up on requests made before this handler was there, and overrides the defaults set
  // above.
  for (const auto& [button, state] : controllerTooltipMessageStates_[hand])
    UpdateControllerTooltipMessage(hand, button);
  // A handler that registers while the menu is open or the setting is off starts hidden.
  handler->Owner().SetActive(tooltipsEnabled_);
}

}  // namespace brindlow
