#pragma once

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "engine/ui/PointerEvent.h"
#include "shell/PointerInterfaces.h"

namespace engine {
class Selectable;
}

namespace brindlow {

// On controls other than buttons, such as fields and sliders: the same sounds and haptic pulses as on buttons, and a
// failure sound for a press while the control is disabled.
class InputFeedbackBehaviour : public engine::Component,
                               public engine::IPointerEnterHandler,
                               public engine::IPointerClickHandler,
                               public ISelectionHandler {
  RECORD(InputFeedbackBehaviour);

 public:
  void OnPointerEnter(const engine::PointerEvent& event) override;
  void OnPointerClick(const engine::PointerEvent& event) override;
  void OnSelect(IGazeRay* rayHandler) override;

 protected:
  void OnWake() override;

 private:
  bool IsUsable() const;  // no control, or an enabled one
  bool SoundClick();      // false while it can't be used or is to be silent

  bool hasClickAudio_ = true;
  engine::Ref<engine::Selectable> control_;
};

using BaseInputFeedbackBehaviour = InputFeedbackBehaviour;

}  // namespace brindlow
