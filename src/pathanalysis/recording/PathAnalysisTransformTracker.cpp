/*
 * Ties an object to its recording: it names the object, reports it to the recording manager, and
 * on removal lets the recorder finish before the component is destroyed. Removal can begin here or
 * in the recorder, and each side then calls the other, so both guard against a second entry. A
 * completion check, polled in a routine, can end the recording through the callback that the
 * recorder sets.
 */
#include "pathanalysis/recording/PathAnalysisTransformTracker.h"

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "pathanalysis/analysis/AnalysisTargetComponent.h"
#include "pathanalysis/recording/PathRecordingManager.h"

namespace brindlow {

COMPONENT(PathAnalysisTransformTracker)

void PathAnalysisTransformTracker::Initialise(TrackedObjectType type) {
  name_ = GetNameFromType(Owner(), type);
  type_ = type;
  SetLinkedCMATargetComponent(Owner().Get<AnalysisTargetComponent>());
  // The manager may start a recording inside this call, and the recorder reads the name and type
  // at once, so both are set before it.
  PathRecordingManager::Instance->NotifyNewTransformTracker(this);
}

std::string PathAnalysisTransformTracker::GetNameFromType(engine::SceneObject& object, TrackedObjectType type) {
  switch (type) {
    case TrackedObjectType::User:
      return "User Position";
    case TrackedObjectType::RightHand:
      return "User Right Hand Position";
    case TrackedObjectType::LeftHand:
      return "User Left Hand Position";
    case TrackedObjectType::Component:
      break;
  }
  auto* component = object.Get<ComponentInstance>();
  if (!component) {
    engine::Log::Error("For Component tracking, couldn't find ComponentInstance");
    return {};
  }
  // -1 marks an id not yet assigned. The group later joins paths by this name: component 12,
  // grabbed twice, gives two paths named 12.
  if (component->InstanceId() == -1) component->AssignInstanceId();
  return std::to_string(component->InstanceId());
}

void PathAnalysisTransformTracker::SetLinkedCMATargetComponent(AnalysisTargetComponent* target) {
  if (linkedCMATargetComponent_.Get() == target) return;
  linkedCMATargetComponent_ = target;
  if (target) target->SetLinkedPathAnalysisTransformTracker(this);
}

bool PathAnalysisTransformTracker::ShouldRemoveOnComponentTrackingEnd() const {
  return !linkedCMATargetComponent_ || !linkedCMATargetComponent_->IsCurrentTarget();
}

void PathAnalysisTransformTracker::Remove() {
  // Set first, because the manager stops the linked recorder, which calls Remove again. The
  // recorder takes its last sample during that call, so the component must still exist.
  if (std::exchange(isRemoved_, true)) return;
  if (PathRecordingManager::Instance) PathRecordingManager::Instance->NotifyTransformTrackerRemoved(this);
  Owner().World().Destroy(this);
}

void PathAnalysisTransformTracker::SetCompletionCheckFunction(std::function<bool()> check, bool startCheckingNow) {
  completionCheckFunction_ = std::move(check);
  if (startCheckingNow) StartCompletionChecking();
}

void PathAnalysisTransformTracker::SetCompletionCheckPassedCallback(std::function<void()> callback) {
  completionCheckPassedCallback_ = std::move(callback);
}

void PathAnalysisTransformTracker::StartCompletionChecking() {
  completionCheckRoutine_.Stop();
  if (completionCheckFunction_) completionCheckRoutine_ = StartRoutine(PerformCompletionCheckEveryFrame());
}

engine::Routine PathAnalysisTransformTracker::PerformCompletionCheckEveryFrame() {
  // The flag is not reset, so a restart after the check has held calls neither function again.
  while (!completionCheckHasPassed_ && completionCheckFunction_) {
    completionCheckHasPassed_ = completionCheckFunction_();
    if (completionCheckHasPassed_ && completionCheckPassedCallback_) completionCheckPassedCallback_();
    co_await engine::NextFrame();
  }
}

}  // namespace brindlow
