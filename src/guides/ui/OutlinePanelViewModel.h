#pragma once

#include <memory>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class Template;
}  // namespace engine

namespace brindlow {

class TaskBehaviour;

// Lists the tasks of the guide with their steps, and flags those that the user has failed.
class OutlinePanelViewModel : public engine::Component {
  RECORD(OutlinePanelViewModel);

 public:
  void SetOutlinePanelActive(bool isActive);

  void InitialiseOnGuideStart();  // new rows, without flags
  void RefreshOutlinePanel();     // removes all rows
  void UpdateTasks();             // after an author has edited a text

  // These two set the flags. A task keeps its flag while one of its steps has one.
  void IsTaskFailed(int taskIndex, bool failed);
  void IsStepFailed(int taskIndex, int stepIndex, bool failed);

 protected:
  void OnStart() override;

 private:
  TaskBehaviour* TaskRow(int taskIndex) const;

  engine::Ref<engine::SceneObject> outlinePanelObj_, tasksContainer_;
  std::shared_ptr<engine::Template> taskPrefab_;
  std::vector<engine::Ref<TaskBehaviour>> tasks_;
};

}  // namespace brindlow
