#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/data/Record.h"
#include "engine/ui/PointerEvent.h"

namespace brindlow {

class GazeRayHandler;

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

 private:
  void Leave(GazeRayHandler& ray);

  std::vector<engine::Ref<GazeRayHandler>> rays_;  // that are over it
};

}  // namespace brindlow
