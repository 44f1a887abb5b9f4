#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class Animator;
class Renderable;
}  // namespace engine

namespace brindlow {

class ComponentInstance;
class PoseableUIManager;

// Shows a figure in one of its poses, and keeps the choice in the component's record. It is on the first child of the
// component's object.
class PoseController : public engine::Component {
  RECORD(PoseController);

 public:
  void Initialise(int initialPose);  // once the figure is registered
  void ChangePose(int index);        // this user's choice: the presenter's is published
  void SetPose(int index);           // only shown and recorded
  int CurrentPoseIndex() const { return currentPoseIndex_; }
  brindlow::ComponentInstance* ComponentInstance() const;

 protected:
  void OnWake() override;

 private:
  void MeasureBounds();
  engine::Routine FitBoxToPose();

  engine::Ref<PoseableUIManager> uiManager_;
  engine::Ref<engine::Animator> animator_;
  engine::Ref<engine::Renderable> renderer_;
  int currentPoseIndex_ = 0;
  bool hasInitialised_ = false;
  engine::RoutineHandle fitting_;
};

}  // namespace brindlow
