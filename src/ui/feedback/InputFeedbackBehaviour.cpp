#include "ui/feedback/InputFeedbackBehaviour.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/ui/Selectable.h"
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
}

void InputFeedbackBehaviour::OnPointerClick(const PointerEvent& event) {
  BaseInputFeedbackBehaviour::OnPointerClick(event);
}

void InputFeedbackBehaviour::OnSelect(IGazeRay* rayHandler) {
  BaseInputFeedbackBehaviour::OnSelect(rayHandler);
}

}  // namespace brindlow
