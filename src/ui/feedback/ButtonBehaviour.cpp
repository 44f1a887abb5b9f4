/*
 * Answers a pointer on a button or toggle with sound and a haptic pulse, and switches the control
 * on and off. The control and an optional canvas group are looked up on the same object when first
 * needed, then kept. SetInteractable, Select and Deselect need that control to be there.
 */
#include "ui/feedback/ButtonBehaviour.h"

#include "engine/core/Clock.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiInput.h"
#include "input/gestures/GestureManager.h"
#include "ui/feedback/AudioFeedbackManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(ButtonBehaviour, FIELD(disabledAlpha_), METHOD(SetInteractable), METHOD(Select), METHOD(Deselect))

engine::Selectable* ButtonBehaviour::Selectable() const {
  // A lookup that finds nothing is tried again on the next call.
  if (!button_) button_ = Owner().Get<engine::Selectable>();
  return button_;
}

Toggle* ButtonBehaviour::ToggleButton() const {
  return dynamic_cast<Toggle*>(Selectable());
}

engine::CanvasGroup* ButtonBehaviour::CanvasGroup() const {
  if (!canvasGroup_) canvasGroup_ = Owner().Get<engine::CanvasGroup>();
  return canvasGroup_;
}

bool ButtonBehaviour::Interactable() const {
  return Selectable()->InteractableItself();
}

void ButtonBehaviour::SetInteractable(bool isInteractable) {
  if (!isInteractable) {
    // Has to be read before the control is switched off below. Only a real change counts, so that
    // switching off a control that is off already does not let another click through in that
    // frame.
    if (Interactable()) lastActiveFrame_ = Clock::Frame();
    Selectable()->OnDeselect();
  }
  Selectable()->SetInteractable(isInteractable);
  ShowState(isInteractable);
}

void ButtonBehaviour::ShowState(bool isInteractable) {
  if (CanvasGroup()) CanvasGroup()->SetAlpha(isInteractable ? 1 : disabledAlpha_);
}

void ButtonBehaviour::OnEnable() {
  // Brings the dimming in line with the control's own flag, which may have been set without
  // SetInteractable.
  if (Selectable()) ShowState(Interactable());
}

bool ButtonBehaviour::CanClick() const {
  // If a click handler switches the button off in frame 100, OnPointerClick still sounds in frame
  // 100 but no longer in frame 101.
  return Interactable() || lastActiveFrame_ == Clock::Frame();
}

void ButtonBehaviour::Select() {
  Selectable()->Select();
  // A toggle is only selected here; its value is not changed by this method.
  if (const auto* button = dynamic_cast<engine::Button*>(Selectable())) button->Clicked();
}

void ButtonBehaviour::Deselect() {
  Selectable()->OnPointerExit({});
}

void ButtonBehaviour::OnPointerEnter(const PointerEvent& event) {
  if (!CanEnter()) return;
  if (AudioFeedbackManager* sounds = AudioFeedbackManager::Instance()) sounds->GazeOver(Owner().Position());
  if (GestureManager* hands = GestureManager::Instance)
    hands->HapticFeedback(GestureManager::HapticEvent::PointerEnter, event);
}

void ButtonBehaviour::OnPointerExit(const PointerEvent&) {
  // Only its own selection: a field that is being typed into keeps the keys when a ray passes a button.
  if (UiInput::Get().Selected() == &Owner()) UiInput::Get().Select(nullptr);
}

void ButtonBehaviour::OnPointerClick(const PointerEvent& event) {
  if (!CanClick()) return;
  if (AudioFeedbackManager* sounds = AudioFeedbackManager::Instance()) sounds->Tap(Owner().Position());
  if (GestureManager* hands = GestureManager::Instance)
    hands->HapticFeedback(GestureManager::HapticEvent::TriggerPress, event);
}

}  // namespace brindlow
