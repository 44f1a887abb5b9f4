#pragma once

#include <functional>
#include <string>
#include <vector>

#include "input/gestures/GestureHandler.h"
#include "input/hints/ControllerTooltipsManager.h"

namespace brindlow {

class ControllerOverlayViewModel;

// What a tool takes over while it is in use: buttons, their hints, a controller's overlay, walking. End, or the
// scope's own end, gives all of it back together. Scopes nest and may end in any order; a tool that is still running
// gets its hints and overlay back. A component ends its scope in OnDisable: its destructor runs frames later.
//
//   scope_.TakeOver(*right, &GestureHandler::TriggerPressed, [this] { PlacePoint(); });
//   scope_.ShowHint(ControllerHandedness::Right, ControllerTooltipType::Trigger, placeHint_);
class ToolScope final : public engine::Object {
 public:
  ~ToolScope() override { End(); }

  // Without a handler the button does nothing meanwhile.
  void TakeOver(GestureHandler& hand, ButtonEvent GestureHandler::*button, std::function<void()> handler = nullptr);
  void ShowHint(ControllerHandedness hand, ControllerTooltipType button, ControllerTooltipsManager::Message message);
  void ShowOverlay(ControllerOverlayViewModel& overlay, std::string overlayName);
  void StopWalking();  // until no scope wants that any more

  bool IsActive() const;
  void End();  // the scope can be used again

 private:
  struct Button {
    engine::Ref<GestureHandler> hand;
    ButtonEvent GestureHandler::*event;
  };
  struct Hint {
    ControllerHandedness hand;
    ControllerTooltipType button;
    ControllerTooltipsManager::Message message;
  };
  struct Overlay {
    engine::Ref<ControllerOverlayViewModel> controller;
    std::string name, nameBefore;
  };
  void Begin();
  void GiveHintBack(const Hint& hint) const;
  void GiveOverlayBack(const Overlay& overlay) const;
  void GiveWalkingBack();

  std::vector<Button> buttons_;
  std::vector<Hint> hints_;
  std::vector<Overlay> overlays_;
  bool stopsWalking_ = false;
  bool resumesWalking_ = false;
};

}  // namespace brindlow
