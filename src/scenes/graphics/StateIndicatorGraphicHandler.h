#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"
#include "engine/ui/Canvas.h"

namespace brindlow {

// One of the dots below a stepping selector.
class StateIndicatorGraphicHandler : public engine::Component {
  RECORD(StateIndicatorGraphicHandler);

 public:
  void SetState(bool isActive);

 private:
  engine::Ref<engine::CanvasGroup> canvasGroup_;
  float inactiveStateValue_ = 0.3f;
};

}  // namespace brindlow
