/*
 * Fills a task's row in the outline and, on a click, unfolds it and starts a routine that adds a
 * row for each step. WriteTask has to come first: it stores the index by which texts and steps are
 * looked up, and sizes failedSteps_. That list, not the rows, holds which steps have failed, so a
 * step can be marked before its row exists.
 */
#include "guides/ui/TaskBehaviour.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "engine/scene/Template.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesManager.h"
#include "guides/ui/UIStepPrefab.h"

using namespace engine;

namespace brindlow {

COMPONENT(TaskBehaviour, FIELD(stepContainer_).Required(), FIELD(stepPrefab_).Required(), FIELD(taskNumber_).Required(),
          FIELD(taskString_).Required(), FIELD(errorFlag_).Required(), FIELD(foldArrow_).Required(), METHOD(OnClick))

namespace {

constexpr double kSliceMilliseconds = 1;

const Data::Task& TaskAt(int index) {
  return *GuidesManager::Instance->DataManager().Tasks()[index];
}

}  // namespace

void TaskBehaviour::WriteTask(int taskIndex) {
  taskIndex_ = taskIndex;
  taskNumber_->SetText(std::to_string(taskIndex + 1));
  failedSteps_.assign(TaskAt(taskIndex).Steps().size(), false);
  UpdateTask();
}

void TaskBehaviour::UpdateTask() {
  taskString_->SetText(TaskAt(taskIndex_).Description());
  for (UIStepPrefab* row : steps_) row->UpdateStep();
}

// Passing false clears the flag only if no step is marked in failedSteps_.
void TaskBehaviour::TaskIsFailed(bool failed) {
  errorFlag_->SetActive(failed || std::ranges::count(failedSteps_, true) > 0);
}

void TaskBehaviour::TaskStepIsFailed(int stepIndex, bool failed) {
  failedSteps_.at(stepIndex) = failed;
  // A step without a row yet keeps just its entry above, which MakeStepRows passes on later.
  if (stepIndex < std::ssize(steps_)) steps_[stepIndex]->StepIsFailed(failed);
}

void TaskBehaviour::OnClick() {
  const bool unfolds = !stepContainer_->IsActive();
  stepContainer_->SetActive(unfolds);
  foldArrow_->Get<UiImage>()->SetSprite(Sprite::Icon(unfolds ? "chevron-up" : "chevron-down"));
  // Not a routine of this object, which would end when the outline is closed.
  if (!makingRows_) makingRows_ = engine::StartRoutine(MakeStepRows());
}

// Starts at the number of rows already made, so running it again adds no duplicates. Index 0
// becomes step number 1.
Routine TaskBehaviour::MakeStepRows() {
  TimeSlice slice(kSliceMilliseconds);
  for (size_t i = steps_.size(); i < failedSteps_.size(); ++i) {
    auto* row = stepPrefab_->Make(stepContainer_)->Get<UIStepPrefab>();
    row->Initialise(TaskAt(taskIndex_).Steps()[i].StepID, static_cast<int>(i) + 1);
    row->StepIsFailed(failedSteps_[i]);
    steps_.emplace_back(row);
    co_await slice;
  }
}

}  // namespace brindlow
