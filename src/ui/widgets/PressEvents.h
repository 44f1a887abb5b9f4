#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/data/Record.h"
#include "engine/ui/PointerEvent.h"

namespace brindlow {

// On the object of a control: raises events when it is pressed and released, such as at the end of a slider's drag.
class PressEvents : public engine::Component, public engine::IPointerDownHandler, public engine::IPointerUpHandler {
  RECORD(PressEvents);

 public:
  engine::Event<> Pressed, Released;

  void OnPointerDown(const engine::PointerEvent&) override { Pressed(); }
  void OnPointerUp(const engine::PointerEvent&) override { Released(); }
};

}  // namespace brindlow
