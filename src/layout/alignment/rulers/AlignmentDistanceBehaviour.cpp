/*
 * Runs the distance tool as a small state machine around the controller's trigger. Enabling takes
 * the trigger over, and each press looks for a ruler manager above the focused object and toggles
 * its rulers. One manager at most is remembered as shown, and its rulers are hidden before
 * another's appear. Editing a dimension releases the trigger until EndEditingDimension takes it
 * again.
 */
#include "layout/alignment/rulers/AlignmentDistanceBehaviour.h"

#include "engine/data/Fields.h"
#include "engine/scene/Template.h"
#include "input/gestures/GestureManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "layout/alignment/rulers/ModelRulerManager.h"
#include "layoutmodel/components/ComponentInstance.h"

namespace brindlow {

COMPONENT(AlignmentDistanceBehaviour, FIELD(rulerTemplate_).Required(), FIELD(triggerTooltipMessage_),
          METHOD(OnToggleValueChanged), METHOD(BeginEditingDimension))

void AlignmentDistanceBehaviour::EnableAlignmentDistance() {
  // Enabling twice keeps the rulers that are on show.
  if (trigger_.IsActive()) return;
  HideRulers();
  ListenToTrigger();
}

void AlignmentDistanceBehaviour::DisableAlignmentDistance() {
  trigger_.End();
  HideRulers();
}

void AlignmentDistanceBehaviour::ListenToTrigger() {
  trigger_.TakeOver(*GestureManager::Instance->PrimaryControllerGestureHandler(), &GestureHandler::TriggerPressed,
                    [this] { TriggerPressed(); });
  trigger_.ShowHint(ControllerHandedness::Right, ControllerTooltipType::Trigger, triggerTooltipMessage_);
}

void AlignmentDistanceBehaviour::HideRulers() {
  if (ModelRulerManager* shown = std::exchange(currentRulerManager_, nullptr)) shown->DisableRulers();
}

void AlignmentDistanceBehaviour::TriggerPressed() {
  const GazeRayHandler& ray = *GazeManager::Instance->PointerRay();
  // The flag is cleared even when the pointer is on the UI, so the first press handled after an
  // edit began does nothing else.
  if (std::exchange(isEditingDimension_, false) || ray.IsOnUI()) return;
  // While navigating, a press counts as aimed at nothing, and so hides the rulers.
  const engine::SceneObject* focused = GestureManager::Instance->IsNavigating() ? nullptr : ray.FocusedObject();
  auto* manager = focused ? focused->GetInParents<ModelRulerManager>() : nullptr;
  if (!manager) return HideRulers();
  grabbedInstance_ = manager->Owner().GetInParents<ComponentInstance>();
  ToggleModelRulerManager(*manager);
}

void AlignmentDistanceBehaviour::ToggleModelRulerManager(ModelRulerManager& manager) {
  // This must be read before HideRulers, which clears the reference; otherwise a second press on
  // the same model would show its rulers again.
  const bool wasShown = currentRulerManager_ == &manager;
  HideRulers();
  if (!wasShown) {
    currentRulerManager_ = &manager;
    manager.PollRays();
  }
  if (grabbedInstance_) grabbedInstance_->UpdateTransform();  // so that all users see the measured pose
}

void AlignmentDistanceBehaviour::BeginEditingDimension() {
  trigger_.End();
  isEditingDimension_ = true;
  if (grabbedInstance_) grabbedInstance_->SetTracking(true);
}

void AlignmentDistanceBehaviour::EndEditingDimension(ModelRulerManager& manager) {
  // Forgetting the shown manager makes the toggle below take the show branch and measure the model
  // at its new position, instead of hiding its rulers.
  currentRulerManager_ = nullptr;
  ToggleModelRulerManager(manager);
  if (grabbedInstance_) grabbedInstance_->SetTracking(false);
  if (!trigger_.IsActive()) ListenToTrigger();
}

}  // namespace brindlow
