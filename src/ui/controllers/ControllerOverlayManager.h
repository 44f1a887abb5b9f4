#pragma once

#include "ui/controllers/ControllerOverlayViewModel.h"

namespace brindlow {

// The overlays of the two controllers. It attaches them to the controllers when it wakes.
class ControllerOverlayManager : public engine::Component {
  RECORD(ControllerOverlayManager);

 public:
  static constexpr int kOrder = 10;  // after the overlays have woken: a controller may be inactive

  // None before the manager has woken.
  static ControllerOverlayViewModel* PointerController();  // the right one
  static ControllerOverlayViewModel* OtherController();    // the left one

 protected:
  void OnWake() override;

 private:
  static inline engine::Ref<ControllerOverlayManager> instance_;
  engine::Ref<ControllerOverlayViewModel> pointerController_, otherController_;
};

}  // namespace brindlow
