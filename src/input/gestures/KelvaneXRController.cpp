/*
 * Carries one controller's input along two paths. Buttons and the thumbstick are pushed: OnWake
 * hooks their actions, and a change goes through inputActionDictionary_ to the gesture handler.
 * Pose and UI press are polled: UpdateInput runs when the devices report Moved, and writes the
 * owner's local pose and isUIPressed_. Enabling or disabling the component switches only the
 * actions that its properties hold directly; an action found by name has to be switched on
 * elsewhere.
 */
#include "input/gestures/KelvaneXRController.h"

#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/devices/Devices.h"
#include "input/controllers/KelvaneControllerHandler.h"
#include "input/gestures/GestureHandler.h"

namespace brindlow {

using engine::InputAction;
using engine::Vec2;

COMPONENT(KelvaneXRController, FIELD(trackedStateAction_), FIELD(trackingStateAction_), FIELD(positionAction_),
          FIELD(rotationAction_), FIELD(thumbstickAction_), FIELD(thumbstickClickAction_),
          FIELD(thumbstickTouchAction_), FIELD(triggerAction_), FIELD(gripAction_), FIELD(menuAction_),
          FIELD(rotateAction_), FIELD(kelvaneControllerHandler_).Required())

namespace {

// Rotate has to stay the last Input: the table in Slot and the loops in OnEnable and OnDisable
// take their size from it.
constexpr int kInputCount = static_cast<int>(KelvaneXRController::Input::Rotate) + 1;
// Bits of the tracking flags: 3 means that both parts are valid, 2 that only the rotation can be
// used.
constexpr int kPositionIsValid = 1, kRotationIsValid = 2;

void Enable(const InputActionProperty& property, bool isOn) {
  if (InputAction* action = property.DirectAction()) action->SetEnabled(isOn);
}

// True only for an action found by name that is switched off. A property with its own action, or a
// name that finds nothing, gives false and so doesn't stop the tracking.
bool IsDisabledReference(const InputActionProperty& property) {
  const InputAction* action = property.DirectAction() ? nullptr : property.Action();
  return action && !action->IsEnabled();
}

}  // namespace

InputActionProperty KelvaneXRController::*KelvaneXRController::Slot(Input input) {
  using Self = KelvaneXRController;
  // The order must match Input, as the value is the index: Trigger is 7 and finds triggerAction_.
  // An entry left out at the end would still compile and leave a null member pointer.
  static constexpr InputActionProperty Self::*kSlots[kInputCount] = {&Self::trackedStateAction_,
                                                                     &Self::trackingStateAction_,
                                                                     &Self::positionAction_,
                                                                     &Self::rotationAction_,
                                                                     &Self::thumbstickAction_,
                                                                     &Self::thumbstickClickAction_,
                                                                     &Self::thumbstickTouchAction_,
                                                                     &Self::triggerAction_,
                                                                     &Self::gripAction_,
                                                                     &Self::menuAction_,
                                                                     &Self::rotateAction_};
  return kSlots[static_cast<int>(input)];
}

void KelvaneXRController::SetProperty(Input input, InputActionProperty property) {
  InputActionProperty& slot = this->*Slot(input);
  // The old action goes off before the slot is overwritten; afterwards it can't be reached from
  // here.
  Enable(slot, false);
  slot = std::move(property);
  // While the component is off, the new action waits for OnEnable.
  if (IsActiveAndEnabled()) Enable(slot, true);
}

void KelvaneXRController::OnWake() {
  Listen(Input::Trigger, ControllerInputType::Trigger);
  Listen(Input::Grip, ControllerInputType::Grip);
  Listen(Input::Menu, ControllerInputType::MenuButton);
  Listen(Input::Rotate, ControllerInputType::RotateButton);
  Listen(Input::Thumbstick, ControllerInputType::Thumbstick);
  Listen(Input::ThumbstickClick, ControllerInputType::ThumbstickPress);
  Listen(Input::ThumbstickTouch, ControllerInputType::ThumbstickTouch);
  if (engine::Devices::Exists()) engine::Devices::Get().Moved.Add(this, &KelvaneXRController::UpdateInput);
}

void KelvaneXRController::Listen(Input input, ControllerInputType type) {
  InputAction* action = Property(input).Action();
  // An empty slot is accepted silently; only a name that finds no action is worth a warning.
  if (!action) {
    const std::string& name = Property(input).Reference();
    if (!name.empty()) engine::Log::Warning("[Input] The devices have no action \"{}\"", name);
    return;
  }
  // The action is the key by which OnActionChanged finds the type, so it can serve one input only.
  // A second use is refused before any listener is added, and the first keeps working.
  if (!inputActionDictionary_.emplace(action, type).second)
    return engine::Log::Error("[Input] {} can't stand for two inputs", action->Name());
  action->Started.Add(this, &KelvaneXRController::OnActionChanged);
  action->Performed.Add(this, &KelvaneXRController::OnActionChanged);
  action->Cancelled.Add(this, &KelvaneXRController::OnActionChanged);
}

// The phase isn't looked at: started, performed and cancelled all lead to a fresh reading of the
// action.
void KelvaneXRController::OnActionChanged(InputAction& action) {
  const auto found = inputActionDictionary_.find(&action);
  GestureHandler* gestures = kelvaneControllerHandler_ ? kelvaneControllerHandler_->GestureHandler() : nullptr;
  if (found == inputActionDictionary_.end() || !gestures) return;
  // The thumbstick sends both axes, other inputs only whether they are pressed, so how far a
  // trigger or grip is pulled isn't passed on.
  if (found->second == ControllerInputType::Thumbstick)
    gestures->ControllerValueChange(found->second, ReadVector2Value(&action));
  else
    gestures->ControllerValueChange(found->second, IsPressed(&action));
}

void KelvaneXRController::OnEnable() {
  for (int i = 0; i < kInputCount; ++i) Enable(Property(static_cast<Input>(i)), true);
}

void KelvaneXRController::OnDisable() {
  for (int i = 0; i < kInputCount; ++i) Enable(Property(static_cast<Input>(i)), false);
  // UpdateInput returns early while the component is off, so a press held at this moment would
  // otherwise stay true.
  isUIPressed_ = false;
}

void KelvaneXRController::UpdateInput() {
  if (!IsActiveAndEnabled()) return;
  UpdateTrackingInput();
  const GestureHandler* gestures = kelvaneControllerHandler_ ? kelvaneControllerHandler_->GestureHandler() : nullptr;
  // Without a gesture handler the trigger alone decides; with one, CanPerformTriggerPress can hold
  // the press back.
  isUIPressed_ = (!gestures || gestures->CanPerformTriggerPress()) && IsPressed(triggerAction_.Action());
}

void KelvaneXRController::UpdateTrackingInput() {
  // One disabled action is enough to stop both halves of the pose.
  if (IsDisabledReference(positionAction_) || IsDisabledReference(rotationAction_)) {
    // Warns once per spell: the flag is cleared only when neither action is disabled any more, so
    // the log doesn't fill with every update.
    if (!std::exchange(hasWarned_, true))
      engine::Log::Warning(
          "'Enable Input Tracking' is enabled, but Position and/or Rotation Action is disabled. The pose of the "
          "controller will not be updated correctly until the Input Actions are enabled. Enable them where the "
          "devices' actions are switched on and off: {}, {}.",
          positionAction_.Reference(), rotationAction_.Reference());
    return;
  }
  hasWarned_ = false;
  const InputAction* tracking = trackingStateAction_.Action();
  // Without a tracking state action both parts count as valid, 1 | 2 = 3. With flags of 2, the
  // rotation is written and the position keeps its last value.
  const int flags = tracking ? tracking->TrackingFlags() : kPositionIsValid | kRotationIsValid;
  const InputAction* position = positionAction_.Action();
  const InputAction* rotation = rotationAction_.Action();
  if (position && (flags & kPositionIsValid)) Owner().SetLocalPosition(position->Position());
  if (rotation && (flags & kRotationIsValid)) Owner().SetLocalRotation(rotation->Rotation());
}

// Null counts as released, so the result of Action() can be passed without a check.
bool KelvaneXRController::IsPressed(const InputAction* action) {
  return action && action->IsPressed();
}
float KelvaneXRController::ReadValue(const InputAction* action) {
  return action ? action->Value() : 0;
}
Vec2 KelvaneXRController::ReadVector2Value(const InputAction* action) {
  return action ? action->Stick() : Vec2(0);
}

}  // namespace brindlow
