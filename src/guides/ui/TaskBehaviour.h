#pragma once

#include <memory>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class Template;
class UiText;
}  // namespace engine

namespace brindlow {

class UIStepPrefab;

// A task's row in the outline. The rows of its steps are made when it is first unfolded.
class TaskBehaviour : public engine::Component {
  RECORD(TaskBehaviour);

 public:
  void WriteTask(int taskIndex);
  void UpdateTask();
  void TaskIsFailed(bool failed);
  void TaskStepIsFailed(int stepIndex, bool failed);
  void OnClick();  // unfolds or folds the steps

  // No caller yet.
  int TaskIndex() const { return taskIndex_; }

 private:
  engine::Routine MakeStepRows();

  engine::Ref<engine::SceneObject> stepContainer_, errorFlag_, foldArrow_;
  std::shared_ptr<engine::Template> stepPrefab_;
  engine::Ref<engine::UiText> taskNumber_, taskString_;

  int taskIndex_ = 0;
  std::vector<bool> failedSteps_;  // one for each step of the task
  std::vector<engine::Ref<UIStepPrefab>> steps_;
  engine::RoutineHandle makingRows_;
};

}  // namespace brindlow
