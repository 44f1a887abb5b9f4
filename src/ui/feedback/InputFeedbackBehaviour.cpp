#include "ui/feedback/InputFeedbackBehaviour.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/ui/Selectable.h"
#include "input/gestures/GestureManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "ui/feedback/AudioFeedbackManager.h"

using namespace engine;

namespace brindlow {

FIELDS(BaseInputFeedbackBehaviour, FIELD(hasClickAudio_))
COMPONENT(InputFeedbackBehaviour, BASE(BaseInputFeedbackBehaviour))

void BaseInputFeedbackBehaviour::OnWake() {
  control_ = Owner().Get<Selectable>();
}

bool BaseInputFeedbackBehaviour::IsUsable() const {
  return !control_ || control_->InteractableItself();
}

void BaseInputFeedbackBehaviour::OnPointerEnter(const PointerEvent&) {
  AudioFeedbackManager* sounds = AudioFeedbackManager::Instance();
  if (sounds && IsUsable()) sounds->GazeOver(Owner().Position());
}

void BaseInputFeedbackBehaviour::OnPointerClick(const PointerEvent&) {
  SoundClick();
}

void BaseInputFeedbackBehaviour::OnSelect(IGazeRay*) {
  SoundClick();
}

void BaseInputFeedbackBehaviour::SoundClick() {
  AudioFeedbackManager* sounds = AudioFeedbackManager::Instance();
  if (!sounds || !hasClickAudio_) return;
  if (IsUsable())
    sounds->Tap(Owner().Position());
  else
    sounds->Fail(Owner().Position());
}

void InputFeedbackBehaviour::OnPointerEnter(const PointerEvent& event) {
  BaseInputFeedbackBehaviour::OnPointerEnter(event);
  GestureManager* hands = GestureManager::Instance;
  if (hands && IsUsable()) hands->HapticFeedback(GestureManager::HapticEvent::PointerEnter, event);
}

void InputFeedbackBehaviour::OnPointerClick(const PointerEvent& event) {
  BaseInputFeedbackBehaviour::OnPointerClick(event);
  GestureManager* hands = GestureManager::Instance;
  if (hands && HasClickAudio() && IsUsable()) hands->HapticFeedback(GestureManager::HapticEvent::TriggerPress, event);
}

void InputFeedbackBehaviour::OnSelect(IGazeRay* rayHandler) {
  BaseInputFeedbackBehaviour::OnSelect(rayHandler);
  GestureManager* hands = GestureManager::Instance;
  if (hands && HasClickAudio() && IsUsable())
    hands->HapticFeedback(GestureManager::HapticEvent::TriggerPress, dynamic_cast<GazeRayHandler*>(rayHandler));
}

}  // namespace brindlow
