/*
 * Looks for a controller once a second by its device name and combines that with the tracking
 * action's state. A new name goes through FindDevice to ControllerDisplayHandler, which picks the
 * model. Changes in tracking arrive through UpdateTrackingState, which tells listeners first and
 * then refreshes the model.
 */
#include "input/controllers/ControllerTrackingHandler.h"

#include "engine/data/Fields.h"
#include "engine/devices/Devices.h"
#include "input/controllers/ControllerDisplayHandler.h"
#include "input/controllers/KelvaneControllerHandler.h"

namespace brindlow {

COMPONENT(ControllerTrackingHandler, FIELD(controllerTrackingStateAction_), FIELD(controller_).Required(),
          FIELD(controllerHandler_).Required())

namespace {
constexpr float kLookEvery = 1;  // seconds
}  // namespace

void ControllerTrackingHandler::OnWake() {
  Instance = this;
}

void ControllerTrackingHandler::Initialise(KelvaneControllerHandler* handler) {
  controllerHandler_ = handler;
  controllerDisplayHandler_ = handler->ControllerDisplayHandler();
}

void ControllerTrackingHandler::OnEnable() {
  if (engine::InputAction* action = controllerTrackingStateAction_.Action()) {
    action->Started.Add(this, &ControllerTrackingHandler::OnTrackingStarted);
    action->Cancelled.Add(this, &ControllerTrackingHandler::OnTrackingEnded);
    // The action may already be pressed, in which case no Started event would report it.
    controllerTracked_ = action->IsPressed();
  }
  controller_->SetActive(false);
  // Forgetting the find makes the same device count as new after enabling, so ControllerDetected
  // is raised again.
  controllerInitialFind_ = false;
  // Ends a monitor left from an earlier enabling, so that two don't run side by side.
  StopAllRoutines();
  StartRoutine(HandVisibilityMonitor());
}

void ControllerTrackingHandler::OnDisable() {
  if (engine::InputAction* action = controllerTrackingStateAction_.Action()) {
    action->Started.Remove(this, &ControllerTrackingHandler::OnTrackingStarted);
    action->Cancelled.Remove(this, &ControllerTrackingHandler::OnTrackingEnded);
  }
}

// Goes on after a controller was found: the user may switch to another type during the run.
engine::Routine ControllerTrackingHandler::HandVisibilityMonitor() {
  while (IsActiveAndEnabled()) {
    FindDevice();
    co_await engine::RealSeconds(kLookEvery);
  }
}

bool ControllerTrackingHandler::FindDevice() {
  if (!engine::Devices::Exists()) return false;
  const engine::XrDevice& device = engine::Devices::Get().Current();
  const std::string name = device.ControllerName(HandOf(controllerHandler_->Handedness()));
  // Once "A" is found, further looks at "A" return false; a change to "B" goes on and swaps the
  // model, but raises no second ControllerDetected.
  if (name.empty() || (controllerInitialFind_ && name == inputDevice_)) return false;
  const bool isFirst = !std::exchange(controllerInitialFind_, true);
  // Without a tracking action there is nothing to wait for, so the controller counts as tracked.
  const bool isShown = controllerTracked_ || !controllerTrackingStateAction_.Action();
  inputDevice_ = name;
  controller_->SetActive(true);
  // The display handler reads ControllerFound and InputDevice, so both must be set before this
  // call.
  if (controllerDisplayHandler_) controllerDisplayHandler_->UpdateControllerVisualState(isShown);
  if (isFirst) ControllerDetected();
  return true;
}

void ControllerTrackingHandler::UpdateTrackingState(bool isTracked) {
  controllerTracked_ = isTracked;
  ControllerTrackingStateChanged(isTracked);
  // A successful FindDevice has already refreshed the model. It reads controllerTracked_, which is
  // why that is set first.
  if (!controllerInitialFind_ || (isTracked && FindDevice())) return;
  if (controllerDisplayHandler_) controllerDisplayHandler_->UpdateControllerVisualState(isTracked);
}

}  // namespace brindlow
