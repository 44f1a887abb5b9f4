/*
 * Gives sound and haptic pulses when a ray enters, clicks or selects a control. Clicks and
 * selections both go through SoundClick, which plays the sound and tells whether a pulse should
 * follow. The control is looked up once, on waking.
 */
#include "ui/feedback/InputFeedbackBehaviour.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/ui/Selectable.h"
#include "input/gestures/GestureManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "ui/feedback/AudioFeedbackManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(InputFeedbackBehaviour, FIELD(hasClickAudio_))

void InputFeedbackBehaviour::OnWake() {
  control_ = Owner().Get<Selectable>();
}

bool InputFeedbackBehaviour::IsUsable() const {
  // An object without a control counts as usable, so plain objects give feedback too.
  return !control_ || control_->InteractableItself();
}

void InputFeedbackBehaviour::OnPointerEnter(const PointerEvent& event) {
  if (!IsUsable()) return;
  if (AudioFeedbackManager* sounds = AudioFeedbackManager::Instance()) sounds->GazeOver(Owner().Position());
  if (GestureManager* hands = GestureManager::Instance)
    hands->HapticFeedback(GestureManager::HapticEvent::PointerEnter, event);
}

void InputFeedbackBehaviour::OnPointerClick(const PointerEvent& event) {
  GestureManager* hands = GestureManager::Instance;
  // SoundClick stands first in the condition, so that the sound plays even without a gesture
  // manager.
  if (SoundClick() && hands) hands->HapticFeedback(GestureManager::HapticEvent::TriggerPress, event);
}

void InputFeedbackBehaviour::OnSelect(IGazeRay* rayHandler) {
  GestureManager* hands = GestureManager::Instance;
  if (SoundClick() && hands)
    hands->HapticFeedback(GestureManager::HapticEvent::TriggerPress, dynamic_cast<GazeRayHandler*>(rayHandler));
}

bool InputFeedbackBehaviour::SoundClick() {
  // Without click audio there is no pulse either; entering is not affected.
  if (!hasClickAudio_) return false;
  const bool isUsable = IsUsable();
  // A control that is switched off answers with the failure sound and gets no pulse.
  if (AudioFeedbackManager* sounds = AudioFeedbackManager::Instance())
    isUsable ? sounds->Tap(Owner().Position()) : sounds->Fail(Owner().Position());
  return isUsable;
}

}  // namespace brindlow
