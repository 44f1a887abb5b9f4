/*
 * Keeps one row for each task of the guide and passes text updates and failure flags on to them.
 * InitialiseOnGuideStart fills the list from the StepTracker, and the later calls work on the rows
 * that it made. A row's position in tasks_ is its task index.
 */
#include "guides/ui/OutlinePanelViewModel.h"

#include "engine/data/Fields.h"
#include "engine/scene/Template.h"
#include "guides/model/StepTracker.h"
#include "guides/ui/TaskBehaviour.h"
#include "shell/SceneObjectExtensions.h"

using namespace engine;

namespace brindlow {

COMPONENT(OutlinePanelViewModel, FIELD(outlinePanelObj_).Required(), FIELD(taskPrefab_).Required(),
          FIELD(tasksContainer_).Required(), METHOD(SetOutlinePanelActive))

void OutlinePanelViewModel::OnStart() {
  SetOutlinePanelActive(false);
}

void OutlinePanelViewModel::SetOutlinePanelActive(bool isActive) {
  outlinePanelObj_->SetActive(isActive);
}

void OutlinePanelViewModel::InitialiseOnGuideStart() {
  RefreshOutlinePanel();
  for (int task = 0; task < StepTracker::Instance->TasksInGuide(); ++task) {
    auto* row = taskPrefab_->Make(tasksContainer_)->Get<TaskBehaviour>();
    row->WriteTask(task);
    tasks_.emplace_back(row);
  }
}

void OutlinePanelViewModel::RefreshOutlinePanel() {
  // The references are dropped together with the objects they point to, so UpdateTasks finds no
  // rows after a refresh.
  tasks_.clear();
  TransformExtensions::RemoveContents(tasksContainer_);
}

void OutlinePanelViewModel::UpdateTasks() {
  for (TaskBehaviour* row : tasks_) row->UpdateTask();
}

TaskBehaviour* OutlinePanelViewModel::TaskRow(int taskIndex) const {
  // std::ssize is signed, so a negative index compares correctly. With three rows, -1 and 3 both
  // give null, and the callers then do nothing.
  return taskIndex >= 0 && taskIndex < std::ssize(tasks_) ? tasks_[taskIndex].Get() : nullptr;
}

void OutlinePanelViewModel::IsTaskFailed(int taskIndex, bool failed) {
  if (TaskBehaviour* row = TaskRow(taskIndex)) row->TaskIsFailed(failed);
}

void OutlinePanelViewModel::IsStepFailed(int taskIndex, int stepIndex, bool failed) {
  if (TaskBehaviour* row = TaskRow(taskIndex)) row->TaskStepIsFailed(stepIndex, failed);
}

}  // namespace brindlow
