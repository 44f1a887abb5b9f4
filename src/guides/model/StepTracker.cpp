/*
 * Moves the guide between steps and has the registered monitors follow. A move notes its
 * direction, fires OnUnloadStep while currentStep_ still names the old step, then sets the new one
 * and fires OnLoadStep; the constructor ties UnloadStep and LoadStep to these events. NextStep
 * first asks the progress tracker whether the step may be left. Questions about position go to the
 * data manager, and GuideData throws while there is none.
 */
#include "guides/model/StepTracker.h"

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "experiences/animation/AnimationManager.h"
#include "guides/hands/GuidesGrabBehaviour.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesManager.h"
#include "guides/model/playback/AutoPlaybackManager.h"
#include "guides/model/ProgressTracker.h"
#include "guides/objects/GuideModelsManager.h"
#include "guides/ui/GuidesAnimationInterfacePanel.h"
#include "guides/ui/GuideSnapCommentManager.h"
#include "guides/ui/GuidesUI.h"
#include "guides/ui/ProgressPanel.h"
#include "guides/ui/StepPanel.h"
#include "inspection/hiding/HideShowManager.h"
#include "layoutmodel/undo/UndoManager.h"

namespace brindlow {

using engine::Guid;

StepTracker::StepTracker() {
  Instance = this;
  OnLoadStep.Add(this, &StepTracker::LoadStep);
  OnUnloadStep.Add(this, &StepTracker::UnloadStep);
}

StepTracker::~StepTracker() = default;

// The pointer is kept without ownership, so the data has to last until another Initialise replaces
// it. Null is allowed and leaves the tracker on the empty step.
void StepTracker::Initialise(const GuideDataManager* dataManager) {
  dataManager_ = dataManager;
  isStepLoaded_ = false;
  Reset();
}

void StepTracker::Reset() {
  // A guide needs at least one step here, since FirstStepID takes the front of the list.
  currentStep_ = dataManager_ ? FirstStepID() : Guid();
}

const GuideDataManager& StepTracker::GuideData() const {
  if (!dataManager_) throw std::logic_error("No guide has been read.");
  return *dataManager_;
}

// Monitors ------------------------------------------------------------------------------------------------

void StepTracker::StartMonitoring(IStepMonitor* monitor) {
  stepMonitors_.emplace_back(monitor);
}

// Removes one entry for a call, so a monitor that registered twice is still told once. An unknown
// monitor is ignored.
void StepTracker::StopMonitoring(IStepMonitor* monitor) {
  const uint64_t key = engine::Ref(monitor).Key();
  const auto found = std::ranges::find(stepMonitors_, key, &engine::Ref<IStepMonitor>::Key);
  if (found != stepMonitors_.end()) stepMonitors_.erase(found);
}

void StepTracker::TellMonitors(void (IStepMonitor::*operation)(Guid)) {
  std::erase(stepMonitors_, nullptr);
  const Guid step = currentStep_;
  // The loop runs over a copy, since a monitor may start or stop monitoring while it is told; one
  // that joins now waits for the next change. The copied references turn null if their monitor is
  // destroyed meanwhile, hence the test. An exception is logged and the next monitor still gets
  // its call.
  for (IStepMonitor* monitor : std::vector(stepMonitors_)) {
    try {
      if (monitor) (monitor->*operation)(step);
    } catch (const std::exception&) {
      engine::Log::Failure("Changing the guide's step");
    }
  }
}

void StepTracker::UnloadStep() {
  // Asked before the monitors unload, because hiding objects could change the state that the
  // requirements are judged by. Without a loaded step there is nothing to remember.
  if (isStepLoaded_) GuidesManager::Instance->ProgressTracker().RememberIfDone();
  TellMonitors(&IStepMonitor::UnloadAStep);
  isStepLoaded_ = false;

  // An undo would change the next step. By now the hands have let go, which is recorded too.
  UndoManager::Instance().Deactivate();
  if (GuidesManager::Instance->IsAuthorMode()) UndoManager::Instance().Activate();
}

void StepTracker::LoadStep() {
  isStepLoaded_ = true;
  if (HideShowManager::Instance) HideShowManager::Instance->ShowAll();  // an author's looks inside end with their step
  TellMonitors(&IStepMonitor::LoadAStep);
  if (!AutoPlaybackManager::IsOn()) OfferNextStep();
  // Not awaited: loading ends here while the routine waits. It gets a reference, not a bare
  // pointer, because the guide can be closed during the delay.
  engine::StartRoutine(LateLoadStep(this));
}

void StepTracker::OfferNextStep() {
  StepPanel* panel = GuidesUI::StepPanel();
  if (!panel) return;
  if (IsFinalStep())
    panel->SetNextStepButtonFunction([] { Instance->EndGuide(); }, "End Guide",
                                     GuidesManager::Instance->IsOperatorMode() || AutoPlaybackManager::IsOn());
  else
    panel->SetNextStepButtonFunction([] { Instance->NextStep(); }, "Next Step", true);
}

engine::Routine StepTracker::LateLoadStep(engine::Ref<StepTracker> tracker) {
  constexpr double kDelay = 0.5;  // seconds
  co_await engine::Seconds(kDelay);
  if (!tracker || !GuideModelsManager::Instance) co_return;
  if (GuideModelsManager::Instance->VisibleAnimationModels.empty()) {
    // An empty panel would only stand before the work.
    if (GuidesAnimationInterfacePanel* panel = GuidesUI::AnimInterfacePanel()) panel->SetPanelIsShowing(false);
  } else if (AnimationManager::Instance) {
    if (IAnimationUI* panel = AnimationManager::Instance->InterfacePanel()) panel->SetAllToBeginning();
  }
  const GuidesManager& session = *GuidesManager::Instance;
  // Select mode stays on only for a trainee whose step still lists parts to select; an author or a
  // step without such parts has it switched off.
  const bool asksForSelection =
      session.HasGuideData() && !session.IsAuthorMode() && !session.ProgressTracker().SelectionsThisStep().empty();
  if (!asksForSelection && GuidesGrabBehaviour::Instance) GuidesGrabBehaviour::Instance->SetSelectModeActive(false);
}

// Moves ---------------------------------------------------------------------------------------------------

void StepTracker::BeginMove(StepChangeType direction) {
  // Set before the unload and load events, so whatever they call can already tell which way the
  // guide is moving.
  direction_ = direction;
  if (GuideSnapCommentManager* message = GuideSnapCommentManager::Instance) {
    message->SetCurrentGhost(nullptr);  // an edit that isn't confirmed ends with its step
    message->Hide();
  }
}

// The empty id loads nothing.
void StepTracker::MoveTo(Guid stepId) {
  OnUnloadStep();
  // The old step is unloaded by now. With an empty id currentStep_ keeps naming it, but
  // isStepLoaded_ stays false.
  if (stepId.IsEmpty()) return;
  currentStep_ = stepId;
  OnLoadStep();
}

void StepTracker::NextStep() {
  if (!dataManager_) return;
  BeginMove(StepChangeType::Forward);
  ProgressTracker& progress = GuidesManager::Instance->ProgressTracker();
  // The check refreshes both flags read below. A finished step is left normally; at level 4 an
  // unfinished one is left as a failure; at lower levels the guide stays and says that the step is
  // incomplete.
  progress.CheckStepComplete();
  if (progress.StepComplete() && !progress.CurrentStepFailed())
    MoveTo(NextStepId());
  else if (DifficultyManager::Instance->IsLevel4())
    SkipFailedStep();
  else if (!progress.StepComplete() && ProgressPanel::Instance)
    ProgressPanel::Instance->ShowPanel(ProgressPanel::MessageType::Incomplete);
}

void StepTracker::SkipFailedStep() {
  if (!dataManager_) return;
  BeginMove(StepChangeType::Forward);
  // Recorded before the move, since the failure is booked on whichever step is current.
  GuidesManager::Instance->ProgressTracker().RequirementFailed(true);
  const Guid next = NextStepId();
  MoveTo(next);
  if (next.IsEmpty()) engine::Log::Error("There is no next step!");
}

void StepTracker::EndGuide() {
  ProgressTracker& progress = GuidesManager::Instance->ProgressTracker();
  // Brings the completion up to date first, so a step finished just now isn't counted as ended too
  // early. The step stays loaded behind the end panel.
  progress.CheckStepComplete();
  if (!progress.StepComplete()) progress.GuideEndedTooEarly();
  GuidesUI::Instance->ShowGuideCompletePanel();
}

void StepTracker::PreviousStep() {
  if (!dataManager_) return;
  BeginMove(StepChangeType::Back);
  MoveTo(PreviousStepId());
}

void StepTracker::GoToStep(Guid stepId) {
  // Tested before anything is unloaded, so an unknown id leaves the present step as it was.
  if (!GuideData().HasStep(stepId)) throw std::out_of_range("The guide has no step " + stepId.ToText());
  BeginMove(StepChangeType::ChangeTask);
  MoveTo(stepId);
}

void StepTracker::ChangeCurrentTask(int taskNumber) {
  // Task numbers start at 0, and at() throws for one outside the list before the move begins.
  GoToStep(GuideData().Tasks().at(taskNumber)->Steps().front().StepID);
}

// Position ------------------------------------------------------------------------------------------------

Guid StepTracker::CurrentTask() const {
  return GuideData().GetTaskId(currentStep_);
}

Guid StepTracker::FirstStepID() const {
  return GuideData().Steps().front();
}

Guid StepTracker::FinalStepID() const {
  return GuideData().Steps().back();
}

Guid StepTracker::NextStepId() const {
  return GuideData().GetNextStep(currentStep_);
}

Guid StepTracker::PreviousStepId() const {
  return GuideData().GetPreviousStep(currentStep_);
}

std::vector<Guid> StepTracker::PreviousSteps() const {
  return GuideData().GetPreviousSteps(currentStep_);
}

std::vector<Guid> StepTracker::FutureSteps() const {
  return GuideData().GetFutureSteps(currentStep_);
}

int StepTracker::CurrentTaskIndex() const {
  return GuideData().GetTaskIndex(CurrentTask());
}

int StepTracker::CurrentStepIndex() const {
  return GuideData().GetStepIndex(currentStep_);
}

int StepTracker::StepsInCurrentTask() const {
  return static_cast<int>(GuideData().Tasks()[CurrentTaskIndex()]->Steps().size());
}

int StepTracker::TasksInGuide() const {
  return static_cast<int>(GuideData().Tasks().size());
}

bool StepTracker::StepIsBefore(Guid step1, Guid step2) const {
  return GuideData().StepIsBefore(step1, step2);
}

bool StepTracker::StepIsAfter(Guid step1, Guid step2) const {
  return GuideData().StepIsAfter(step1, step2);
}

std::vector<Guid> StepTracker::GetPreviousStepsInTask(Guid stepId) const {
  std::vector<Guid> steps = GuideData().GetStepsInTask(GuideData().GetTaskId(stepId));
  // Cutting the list at the step's own index leaves those before it: index 2 keeps the entries 0
  // and 1, and index 0 gives an empty list.
  steps.resize(GuideData().GetStepIndex(stepId));
  return steps;
}

std::string StepTracker::GetTaskAndStepStringFromStepId(Guid stepId) const {
  // An id may outlast its step, so the guide is asked first and a fixed text stands in for a step
  // it no longer has.
  return GuideData().HasStep(stepId) ? GuideData().TaskAndStepText(stepId) : "Deleted step";
}

}  // namespace brindlow
