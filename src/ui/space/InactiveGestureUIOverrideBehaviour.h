#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"
#include "engine/ui/PointerEvent.h"

namespace brindlow {

// An area on which a ray's trigger works even while gestures are off.
class InactiveGestureUIOverrideBehaviour : public engine::Component,
                                           public engine::IPointerEnterHandler,
                                           public engine::IPointerExitHandler {
  RECORD(InactiveGestureUIOverrideBehaviour);

 public:
  void OnPointerEnter(const engine::PointerEvent& event) override;
  void OnPointerExit(const engine::PointerEvent& event) override;

 protected:
  void OnDisable() override;
};

}  // namespace brindlow
