#pragma once

#include "engine/ui/Selectable.h"

namespace engine {

class Button : public Selectable, public IPointerClickHandler {
  RECORD(Button);

 public:
  Event<> Clicked;  // raise it to click from code
  void OnPointerClick(const PointerEvent& event) override;
};

}  // namespace engine
