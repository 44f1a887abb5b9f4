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

FIELDS(BaseButtonBehaviour, FIELD(disabledAlpha_), METHOD(SetInteractable), METHOD(Select), METHOD(Deselect))
COMPONENT(ButtonBehaviour, BASE(BaseButtonBehaviour))

engine::Selectable* BaseButtonBehaviour::Selectable() const {
  if (!button_) button_ = Owner().Get<engine::Selectable>();
  return button_;
}

Toggle* BaseButtonBehaviour::ToggleButton() const {
  return dynamic_cast<Toggle*>(Selectable());
}

engine::CanvasGroup* BaseButtonBehaviour::CanvasGroup() const {
  if (!canvasGroup_) canvasGroup_ = Owner().Get<engine::CanvasGroup>();
  return canvasGroup_;
}

bool BaseButtonBehaviour::Interactable() const {
  return Selectable()->InteractableItself();
}

void BaseButtonBehaviour::SetInteractable(bool isInteractable) {
  if (!isInteractable) {
    if (Interactable()) lastActiveFrame_ = Clock::Frame();
    Selectable()->OnDeselect();
  }
  Selectable()->SetInteractable(isInteractable);
  ShowState(isInteractable);
}

void BaseButtonBehaviour::ShowState(bool isInteractable) {
  if (CanvasGroup()) CanvasGroup()->SetAlpha(isInteractable ? 1 : disabledAlpha_);
}

void BaseButtonBehaviour::OnEnable() {
  if (Selectable()) ShowState(Interactable());
}

bool BaseButtonBehaviour::CanClick() const {
  return Interactable() || lastActiveFrame_ == Clock::Frame();
}

void BaseButtonBehaviour::Select() {
  Selectable()->Select();
  if (const auto* button = dynamic_cast<engine::Button*>(Selectable())) button->Clicked();
}

void BaseButtonBehaviour::Deselect() {
  Selectable()->OnPointerExit({});
}

void BaseButtonBehaviour::OnPointerEnter(const PointerEvent&) {
  if (!CanEnter()) return;
  if (AudioFeedbackManager* sounds = AudioFeedbackManager::Instance()) sounds->GazeOver(Owner().Position());
}

void BaseButtonBehaviour::OnPointerExit(const PointerEvent&) {
  // Only its own selection: a field that is being typed into keeps the keys when a ray passes a button.
  if (UiInput::Get().Selected() == &Owner()) UiInput::Get().Select(nullptr);
}

void BaseButtonBehaviour::OnPointerClick(const PointerEvent&) {
  if (!CanClick()) return;
  if (AudioFeedbackManager* sounds = AudioFeedbackManager::Instance()) sounds->Tap(Owner().Position());
}

void ButtonBehaviour::OnPointerEnter(const PointerEvent& event) {
  BaseButtonBehaviour::OnPointerEnter(event);
  GestureManager* hands = GestureManager::Instance;
  if (hands && CanEnter()) hands->HapticFeedback(GestureManager::HapticEvent::PointerEnter, event);
}

void ButtonBehaviour::OnPointerClick(const PointerEvent& event) {
  BaseButtonBehaviour::OnPointerClick(event);
  GestureManager* hands = GestureManager::Instance;
  if (hands && CanClick()) hands->HapticFeedback(GestureManager::HapticEvent::TriggerPress, event);
}

}  // namespace brindlow
