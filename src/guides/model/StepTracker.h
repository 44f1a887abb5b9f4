#pragma once

#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Routine.h"
#include "guides/model/IStepMonitor.h"

namespace brindlow {

class GuideDataManager;

enum class StepChangeType { Forward, Back, ChangeTask };

// The step player. It holds the current step, and on every move has all monitors unload the old step and then load the
// new one. Position queries need Initialise first.
class StepTracker : public engine::Object {
 public:
  static inline engine::Ref<StepTracker> Instance;

  StepTracker();
  ~StepTracker() override;

  // Raising one of these unloads or loads the current step. The monitors hear of it before any other handler. What was
  // moved on an unloaded step can no longer be undone.
  engine::Event<> OnUnloadStep, OnLoadStep;

  // Both go to the first step and raise nothing. With no data, moves are ignored again.
  void Initialise(const GuideDataManager* dataManager);
  void Reset();

  // Monitors are told in the order of registration, until they stop or are destroyed. One that throws is logged, and
  // the others are still told.
  void StartMonitoring(IStepMonitor* monitor);  // twice registered, it is told twice
  void StopMonitoring(IStepMonitor* monitor);

  // Moves ---------------------------------------------------------------------------------------------
  void NextStep();  // asks first when the step is incomplete, or at level 4 records it as failed
  void SkipFailedStep();
  void EndGuide();  // grades the run. The current step counts as failed unless it is complete
  void PreviousStep();
  void GoToStep(engine::Guid stepId);  // the current one is loaded afresh
  StepChangeType Direction() const { return direction_; }
  void OfferNextStep();  // sets the forward button to "Next Step", or on the final step to "End Guide"

  // Position ------------------------------------------------------------------------------------------
  engine::Guid CurrentStep() const { return currentStep_; }
  bool IsStepLoaded() const { return isStepLoaded_; }  // false at the start panel and the end panel
  engine::Guid CurrentTask() const;
  engine::Guid FirstStepID() const;
  engine::Guid FinalStepID() const;
  bool IsFirstStep() const { return currentStep_ == FirstStepID(); }
  bool IsFinalStep() const { return currentStep_ == FinalStepID(); }
  engine::Guid NextStepId() const;  // this and the next: empty at the guide's ends
  engine::Guid PreviousStepId() const;
  std::vector<engine::Guid> PreviousSteps() const;
  std::vector<engine::Guid> FutureSteps() const;
  int CurrentTaskIndex() const;
  int CurrentStepIndex() const;  // within its task
  int TasksInGuide() const;

  bool StepIsBefore(engine::Guid step1, engine::Guid step2) const;
  bool StepIsAfter(engine::Guid step1, engine::Guid step2) const;
  std::string GetTaskAndStepStringFromStepId(engine::Guid stepId) const;  // "Task 2, Step 1", or "Deleted step"

  // No caller yet.
  void ChangeCurrentTask(int taskNumber);  // to the first step of that task, counted from 0
  void ChangeDirection(StepChangeType direction) { direction_ = direction; }
  int StepsInCurrentTask() const;
  std::vector<engine::Guid> GetPreviousStepsInTask(engine::Guid stepId) const;

 private:
  const GuideDataManager& GuideData() const;
  void BeginMove(StepChangeType direction);
  void MoveTo(engine::Guid stepId);
  void LoadStep();
  void UnloadStep();
  void TellMonitors(void (IStepMonitor::*operation)(engine::Guid));
  static engine::Routine LateLoadStep(engine::Ref<StepTracker> tracker);

  const GuideDataManager* dataManager_ = nullptr;
  std::vector<engine::Ref<IStepMonitor>> stepMonitors_;
  engine::Guid currentStep_;
  StepChangeType direction_ = StepChangeType::Forward;
  bool isStepLoaded_ = false;
};

}  // namespace brindlow
