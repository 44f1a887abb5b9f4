/*
 * Keeps a guide's tasks as records and indexes their steps once, in the constructor. Each step id
 * leads to a place: its task, its position there and its order in the whole guide. Questions about
 * neighbours and order are answered from the flat list of ids, those about texts and flags from
 * the records. The indices are not updated later, so tasks and steps must not be added or moved
 * afterwards.
 */
#include "guides/model/GuideSteps.h"

#include "engine/core/Log.h"
#include "engine/data/DataError.h"
#include "engine/data/Text.h"

namespace brindlow {

using engine::DataError;
using engine::Guid;
using engine::Log;

GuideSteps::GuideSteps(const std::vector<GuideXML::Task>& read) {
  for (const GuideXML::Task& task : read) AddTask(task);
  // A guide read without tasks gets one here, so the task list is never empty.
  if (read.empty()) AddTask({.Description = "Task 1", .TaskID = {}, .Steps = {}});
}

void GuideSteps::AddTask(const GuideXML::Task& read) {
  const int taskIndex = static_cast<int>(tasks_.size());
  const Data::Task& task = Data::Append(tasks_, read);
  if (!taskIndices_.emplace(task.Id(), taskIndex).second)
    throw DataError(fmt::format("Two tasks have the same id, {}.", task.Id().ToText()));

  int stepIndex = 0;
  for (const Data::Step& step : task.Steps()) {
    // The order is the number of steps listed so far, so the id may be pushed only after this.
    // With tasks of 2 and 3 steps, the second task's first step gets task 1, step 0, order 2.
    const Place place{.task = taskIndex, .step = stepIndex++, .order = static_cast<int>(steps_.size())};
    if (!stepPlaces_.emplace(step.StepID, place).second)
      throw DataError(fmt::format("Two steps have the same id, {}.", step.StepID.ToText()));
    steps_.push_back(step.StepID);
  }
}

const GuideSteps::Place& GuideSteps::PlaceOf(Guid stepId) const {
  const auto found = stepPlaces_.find(stepId);
  if (found == stepPlaces_.end()) throw std::out_of_range("The guide has no step " + stepId.ToText());
  return found->second;
}

int GuideSteps::GetTaskIndex(Guid taskId) const {
  return taskIndices_.at(taskId);
}

std::string GuideSteps::TaskAndStepText(Guid stepId) const {
  const Place& place = PlaceOf(stepId);
  return fmt::format("Task {}, Step {}", place.task + 1, place.step + 1);
}

std::vector<Guid> GuideSteps::GetStepsInTask(Guid taskId) const {
  std::vector<Guid> ids;
  for (const Data::Step& step : tasks_[GetTaskIndex(taskId)]->Steps()) ids.push_back(step.StepID);
  return ids;
}

Guid GuideSteps::GetNextStep(Guid currentStepId) const {
  // The order is zero-based, so the last of 5 steps has order 4, and 5 is out of range.
  const size_t next = PlaceOf(currentStepId).order + 1;
  if (next < steps_.size()) return steps_[next];
  Log::Error("GetNextStep called on the final step of the guide.");
  return {};
}

Guid GuideSteps::GetPreviousStep(Guid currentStepId) const {
  if (const int order = PlaceOf(currentStepId).order; order > 0) return steps_[order - 1];
  Log::Warning("GetPreviousStep called on the first step of the guide.");
  return {};
}

std::vector<Guid> GuideSteps::GetPreviousSteps(Guid stepId) const {
  // The end of the range is exclusive: the step itself is left out, and the first step gives an
  // empty list.
  return {steps_.begin(), steps_.begin() + PlaceOf(stepId).order};
}

// The later tasks from the last one back, each with its steps in order; then the rest of the own task, backwards.
std::vector<Guid> GuideSteps::GetFutureSteps(Guid stepId) const {
  // For a1 in the tasks (a1, a2, a3), (b1, b2), (c1) the result is c1, b1, b2, a3, a2.
  const Place& place = PlaceOf(stepId);
  std::vector<Guid> ids;
  for (int task = static_cast<int>(tasks_.size()) - 1; task > place.task; --task)
    for (const Data::Step& step : tasks_[task]->Steps()) ids.push_back(step.StepID);
  const std::vector<Data::Step>& own = tasks_[place.task]->Steps();
  for (int step = static_cast<int>(own.size()) - 1; step > place.step; --step) ids.push_back(own[step].StepID);
  return ids;
}

bool GuideSteps::StepIsAfter(Guid step1, Guid step2) const {
  // This lookup comes first, so an unknown `step2` throws even when `step1` is unknown too. A step
  // is not after itself.
  const int order = PlaceOf(step2).order;
  return HasStep(step1) && PlaceOf(step1).order > order;
}

bool GuideSteps::StepIsBefore(Guid step1, Guid step2) const {
  const int order = PlaceOf(step2).order;
  return HasStep(step1) && PlaceOf(step1).order < order;
}

Guid GuideSteps::StepIdFromStepRef(std::string_view stepRef) const {
  const std::vector<std::string_view> parts = engine::Split(stepRef, ',');
  // Missing or unreadable numbers become -1, which the range check below rejects. Both indices are
  // zero-based, unlike in TaskAndStepText: "1,0" is Task 2, Step 1. Parts after the second are
  // ignored.
  const int task = parts.size() < 2 ? -1 : engine::ParseInt(parts[0]).value_or(-1);
  const int step = parts.size() < 2 ? -1 : engine::ParseInt(parts[1]).value_or(-1);
  // The task index must be checked before it is used to reach the task's steps.
  const bool exists = task >= 0 && step >= 0 && task < std::ssize(tasks_) && step < std::ssize(tasks_[task]->Steps());
  if (exists) return tasks_[task]->Steps()[step].StepID;
  Log::Error("Step index doesn't exist! It was '{}'.", stepRef);
  return {};
}

StepAlignment GuideSteps::GetStepAlignment(Guid stepId) const {
  const std::string stored = StepOf(stepId).Alignment().value_or("");
  // Center is not in the list because it is the fallback, for a step without an alignment as well
  // as for an unknown name.
  for (const StepAlignment alignment : {StepAlignment::Left, StepAlignment::Right, StepAlignment::Justified})
    if (engine::EqualIgnoringCase(stored, engine::EnumText(alignment))) return alignment;
  return StepAlignment::Center;
}

}  // namespace brindlow
