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

// On controls other than buttons, such as fields and sliders: plays the same sounds, and a failure sound for a press
// while the control is disabled.
class BaseInputFeedbackBehaviour : public engine::Component,
                                   public engine::IPointerEnterHandler,
                                   public engine::IPointerClickHandler,
                                   public ISelectionHandler {
  RECORD(BaseInputFeedbackBehaviour);

 public:
  void OnPointerEnter(const engine::PointerEvent& event) override;
  void OnPointerClick(const engine::PointerEvent& event) override;
  void OnSelect(IGazeRay* rayHandler) override;

 protected:
  void OnWake() override;
  bool HasClickAudio() const { return hasClickAudio_; }
  bool IsUsable() const;  // no control, or an enabled one

 private:
  void SoundClick();
  bool hasClickAudio_ = true;
  engine::Ref<engine::Selectable> control_;
};

// Also sends haptic pulses to the controller whose ray it is.
class InputFeedbackBehaviour : public BaseInputFeedbackBehaviour {
  RECORD(InputFeedbackBehaviour);

 public:
  void OnPointerEnter(const engine::PointerEvent& event) override;
  void OnPointerClick(const engine::PointerEvent& event) override;
  void OnSelect(IGazeRay* rayHandler) override;
};

}  // namespace brindlow
