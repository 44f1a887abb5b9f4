#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "guides/model/records/Task.h"

namespace brindlow {

enum class StepAlignment { Left, Center, Right, Justified };
ENUM_NAMES(StepAlignment, Left, Center, Right, Justified)

// The tasks and steps of a guide: their order, which is fixed once they are read, and their texts and flags. An id that
// isn't of this guide throws std::out_of_range.
class GuideSteps {
 public:
  explicit GuideSteps(const std::vector<GuideXML::Task>& read);  // throws DataError for a duplicate id

  const Data::RecordList<Data::Task>& Tasks() const { return tasks_; }
  const std::vector<engine::Guid>& Steps() const { return steps_; }  // in guide order; never empty
  bool HasStep(engine::Guid stepId) const { return stepPlaces_.contains(stepId); }

  engine::Guid GetTaskId(engine::Guid stepId) const { return TaskOf(stepId).Id(); }
  int GetTaskIndex(engine::Guid taskId) const;
  int GetStepIndex(engine::Guid stepId) const { return PlaceOf(stepId).step; }  // within its task
  std::string TaskAndStepText(engine::Guid stepId) const;                       // "Task 2, Step 1"
  std::vector<engine::Guid> GetStepsInTask(engine::Guid taskId) const;
  engine::Guid GetNextStep(engine::Guid currentStepId) const;  // this and the next: empty at the guide's ends
  engine::Guid GetPreviousStep(engine::Guid currentStepId) const;
  std::vector<engine::Guid> GetPreviousSteps(engine::Guid stepId) const;
  std::vector<engine::Guid> GetFutureSteps(engine::Guid stepId) const;  // not in guide order
  // `step1` may be any id: one that is no step of the guide is neither before nor after.
  bool StepIsAfter(engine::Guid step1, engine::Guid step2) const;
  bool StepIsBefore(engine::Guid step1, engine::Guid step2) const;
  // Of an older file's "task index,step index". Empty, with an error in the log, when there is no such step.
  engine::Guid StepIdFromStepRef(std::string_view stepRef) const;

  const std::string& GetStepDescription(engine::Guid stepId) const { return StepOf(stepId).Description(); }
  void SetStepDescription(engine::Guid stepId, std::string text) { StepOf(stepId).SetDescription(std::move(text)); }
  const std::string& GetTaskDescription(engine::Guid stepId) const { return TaskOf(stepId).Description(); }
  void SetTaskDescription(engine::Guid stepId, std::string text) { TaskOf(stepId).SetDescription(std::move(text)); }
  bool StepIsCritical(engine::Guid stepId) const { return StepOf(stepId).IsCritical(); }
  void SetStepCritical(engine::Guid stepId, bool isCritical) { StepOf(stepId).SetAsCritical(isCritical); }
  StepAlignment GetStepAlignment(engine::Guid stepId) const;  // centred unless the step says otherwise
  void SetStepAlignment(engine::Guid stepId, const std::string& name) { StepOf(stepId).SetStepAlignment(name); }
  engine::Vec3 GetTetherPosition(engine::Guid stepId) const { return StepOf(stepId).TetherPosition(); }
  void SetTetherPosition(engine::Guid stepId, engine::Vec3 position) { StepOf(stepId).SetTetherPosition(position); }

 private:
  struct Place {
    int task, step;
    int order;  // in the whole guide
  };

  void AddTask(const GuideXML::Task& read);
  const Place& PlaceOf(engine::Guid stepId) const;
  Data::Task& TaskOf(engine::Guid stepId) const { return *tasks_[PlaceOf(stepId).task]; }
  Data::Step& StepOf(engine::Guid stepId) const { return TaskOf(stepId).StepAt(PlaceOf(stepId).step); }

  Data::RecordList<Data::Task> tasks_;
  std::vector<engine::Guid> steps_;
  std::unordered_map<engine::Guid, int> taskIndices_;
  std::unordered_map<engine::Guid, Place> stepPlaces_;
};

}  // namespace brindlow
