#pragma once

#include <map>
#include <memory>
#include <string>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "input/ControllerInputType.h"
#include "input/hints/ControllerTooltipMessage.h"
#include "input/IMenuModes.h"
#include "input/IOverlayMenu.h"
#include "shell/IControllerHints.h"

namespace brindlow {

class ControllerTooltip;
class ControllerTooltipHandler;

// The tooltips on both controllers, which tell what each button does now. A tool sets its messages, and restores the
// default ones when it ends. Messages that are set before a controller is found show once it is.
class ControllerTooltipsManager : public engine::Component, public IControllerHints {
  RECORD(ControllerTooltipsManager);

 public:
  static constexpr int kOrder = -480;  // before menus and panels
  enum class ControllerTooltipType { Unknown, Trigger, Grip, DirectionalInput, MenuButton, AdditionalButton };
  using Message = std::shared_ptr<ControllerTooltipMessage>;

  static inline engine::Ref<ControllerTooltipsManager> Instance;

  // With `isDefaultMessage` it also becomes the button's default message.
  void SetControllerTooltipMessage(ControllerHandedness hand, ControllerTooltipType button, Message message,
                                   bool isDefaultMessage);
  void RestoreDefaultControllerTooltipMessage(ControllerHandedness hand, ControllerTooltipType button);
  void ClearDefaultControllerTooltipMessage(ControllerHandedness hand, ControllerTooltipType button);
  void SetControllerTooltipActiveState(ControllerHandedness hand, ControllerTooltipType button, bool isActive);
  // For all tooltips of a controller, whatever the user's setting.
  void SetControllerTooltipVisibilityOverride(ControllerHandedness hand, bool isVisible);
  void SetControllerTooltipsEnabled(bool isEnabled) override;  // the user's setting

  // Shows the name of a navigation mode for some seconds.
  void DisplayNavigationModeHint(const std::string& text, float seconds);
  void SetNavigationTooltipVisibility(bool isVisible);  // does nothing but log the call

  // When a hand begins to show its controller, or something else.
  void CorrectControllerTooltipState(ControllerHandedness hand, bool controllerActive);
  void LinkInteractionMenuManager(IMenuModes* menu);
  void LinkOverlayMenuManager(IOverlayMenu* menu);
  void SetControllerTooltipHandler(ControllerTooltipHandler* handler, ControllerHandedness hand);

 protected:
  void OnWake() override;
  void OnStart() override;

 private:
  struct ControllerTooltipMessageState {
    Message TooltipMessage;  // none: the tooltip's own default
    Message DefaultTooltipMessage;
    bool IsDefaultMessage = false;
    bool IsActive = false;
  };
  using State = ControllerTooltipMessageState;

  State& StateOf(ControllerHandedness hand, ControllerTooltipType button);
  ControllerTooltipHandler* HandlerOf(ControllerHandedness hand) const;
  static ControllerTooltip* TooltipOf(const ControllerTooltipHandler* handler, ControllerTooltipType button);
  void UpdateControllerTooltipMessage(ControllerHandedness hand, ControllerTooltipType button);
  void ShowHintContainer(bool isShown);
  void OnMenuModeChanged(InteractionMenuMode mode);
  void OnOverlayMenuActiveStateChanged(bool isOpen);
  void OnTooltipsContainerActiveStateChanged(bool isShown);

  Message rotateViewRight_, cycleNavigationMode_, pointerTriggerDefault_, rotateViewLeft_, menuTriggerDefault_;
  engine::Ref<engine::SceneObject> hintTooltipsContainer_;
  engine::Ref<ControllerTooltip> navigationModeHint_;
  InteractionMenuMode currentInterfaceMode_ = InteractionMenuMode::NoInteraction;
  engine::Ref<ControllerTooltipHandler> rightControllerTooltipHandler_, leftControllerTooltipHandler_;
  bool tooltipsEnabled_ = false;
  bool overlayMenuIsOpen_ = false;
  std::map<ControllerHandedness, std::map<ControllerTooltipType, State>> controllerTooltipMessageStates_;
};

using ControllerTooltipType = ControllerTooltipsManager::ControllerTooltipType;

}  // namespace brindlow
