#pragma once

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "engine/ui/PointerEvent.h"

namespace engine {
class CanvasGroup;
class Selectable;
class Toggle;
}  // namespace engine

namespace brindlow {

// On a button or toggle: sounds and haptic pulses when a ray enters or presses it, and switches it on and off.
class ButtonBehaviour : public engine::Component,
                        public engine::IPointerEnterHandler,
                        public engine::IPointerExitHandler,
                        public engine::IPointerClickHandler {
  RECORD(ButtonBehaviour);

 public:
  bool Interactable() const;
  void SetInteractable(bool isInteractable);  // also dims a canvas group on the same object

  engine::Selectable* Selectable() const;  // the button or toggle
  engine::Selectable* Button() const { return Selectable(); }
  engine::Toggle* ToggleButton() const;  // none when it is no toggle
  engine::CanvasGroup* CanvasGroup() const;

  void Select();    // a button is clicked, too
  void Deselect();  // ends its highlight

  bool CanEnter() const { return Interactable(); }
  bool CanClick() const;  // still in the frame in which it was switched off, so that its own click sounds

  void OnPointerEnter(const engine::PointerEvent& event) override;
  void OnPointerExit(const engine::PointerEvent& event) override;
  void OnPointerClick(const engine::PointerEvent& event) override;

 protected:
  void OnEnable() override;

 private:
  void ShowState(bool isInteractable);

  float disabledAlpha_ = 0.3f;
  mutable engine::Ref<engine::Selectable> button_;
  mutable engine::Ref<engine::CanvasGroup> canvasGroup_;
  uint64_t lastActiveFrame_ = 0;  // when it was last switched off
};

using BaseButtonBehaviour = ButtonBehaviour;

}  // namespace brindlow
