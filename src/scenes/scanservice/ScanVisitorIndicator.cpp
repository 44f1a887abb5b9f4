/*
 * Represents a scan position that can be selected in two ways: through its minimap element, or
 * with the trigger of the primary controller while a gaze ray is on it. Both lead to OnSelect,
 * which runs the action given to SetDetails. TransitionUser and DestroyScanIndicator are separate
 * steps for the owner of that action to call.
 */
#include "scenes/scanservice/ScanVisitorIndicator.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "input/gestures/GestureHandler.h"
#include "input/gestures/GestureManager.h"
#include "input/locomotion/NavigationBehaviour.h"
#include "scenes/minimap/MinimapElement.h"

using namespace engine;

namespace brindlow {

COMPONENT(ScanVisitorIndicator, FIELD(minimapElement_).Required())

static constexpr float kFadeOutSeconds = 0.1f, kFadeInSeconds = 0.2f;

void ScanVisitorIndicator::SetDetails(std::string id, std::string name, OnSelected onSelected) {
  id_ = std::move(id);
  name_ = std::move(name);
  onSelected_ = std::move(onSelected);
  minimapElement_->SetElementTooltip(name_, "");
  // Holds a Ref rather than a bare pointer, so a selection after this indicator is gone does
  // nothing.
  minimapElement_->SetOnSelectedAction([indicator = Ref(this)] {
    if (indicator) indicator->OnSelect();
  });
}

void ScanVisitorIndicator::OnSelect() {
  // The copy keeps the action alive even if it calls SetDetails on this indicator.
  if (const OnSelected action = onSelected_) action(*this);
}

void ScanVisitorIndicator::TransitionUser(const SceneObject& user) const {
  // The user arrives at this position but keeps their own rotation.
  if (NavigationBehaviour* navigation = NavigationBehaviour::Instance)
    navigation->TeleportToPoint(PlayerPositioningType::HeadPosition, Owner().Position(), user.Rotation(),
                                kFadeOutSeconds, kFadeInSeconds, false);
}

void ScanVisitorIndicator::DestroyScanIndicator() {
  World::Get().Destroy(&Owner());
}

void ScanVisitorIndicator::OnGazeEnter(IGazeRay* ray) {
  OnGazeExit(ray);  // both rays may be on it: subscribe once
  if (const GestureManager* gestures = GestureManager::Instance)
    gestures->PrimaryControllerGestureHandler()->TriggerPressed.Add(this, &ScanVisitorIndicator::OnSelect);
}

void ScanVisitorIndicator::OnGazeExit(IGazeRay*) {
  if (const GestureManager* gestures = GestureManager::Instance)
    gestures->PrimaryControllerGestureHandler()->TriggerPressed.RemoveAll(this);
}

}  // namespace brindlow
