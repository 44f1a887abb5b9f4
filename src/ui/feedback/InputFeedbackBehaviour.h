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

// On controls that are no buttons, such as fields and sliders: the same sounds, and one for a press
// while it is switched off.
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
  bool IsUsable() const;  // no control, or one that is switched on

 private:
  void SoundClick();
  bool hasClickAudio_ = true;
  engine::Ref<engine::Selectable> control_;
};

// Also pulses in the hand whose ray it is.
class InputFeedbackBehaviour : public BaseInputFeedbackBehaviour {
  RECORD(InputFeedbackBehaviour);

 public:
  void OnPointerEnter(const engine::PointerEvent& event) override;
  void OnPointerClick(const engine::PointerEvent& event) override;
  void OnSelect(IGazeRay* rayHandler) override;
};

}  // namespace brindlow
