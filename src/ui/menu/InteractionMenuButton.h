#pragma once

#include <functional>

#include "engine/core/Event.h"
#include "engine/ui/Button.h"
#include "ui/menu/InteractionMenuSelectable.h"

namespace brindlow {

// A menu cell that does something when it is pressed. Template: MenuButton.
class InteractionMenuButton : public InteractionMenuSelectable {
  RECORD(InteractionMenuButton);

 public:
  engine::Event<> Clicked;  // after the row has heard of it

  engine::Button* LinkedButton() const { return Owner().Get<engine::Button>(); }
  void SimulateButtonClick();
  void SetInteractable(bool isInteractable) override;

  virtual void OnInteractionMenuButtonPressed();

  // No caller yet.
  void AddNewOnClickMethod(engine::Object* subscriber, std::function<void()> method);
};

}  // namespace brindlow
