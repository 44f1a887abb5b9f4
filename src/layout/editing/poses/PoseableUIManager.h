#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class Dropdown;
}

namespace brindlow {

class PoseController;

// The small panel beside a figure: its pose, and deleting it. Followers in a session don't see it, nor does the
// operator of a guide.
class PoseableUIManager : public engine::Component {
  RECORD(PoseableUIManager);

 public:
  void Initialise(PoseController& poseController);
  void HostChanged(bool isHost) { poseableUI_->SetActive(isHost); }
  void EnsureCorrectDropdownItem(int index);

  void OnPoseDropdownValueChanged(int poseIndex);
  void SetUIVisibilityState(bool maximize);
  void DeletePoseableModel();

 private:
  void OnGuidesModeChange(bool);

  engine::Ref<engine::Dropdown> posesDropdown_;
  engine::Ref<engine::SceneObject> poseableUI_, maximizedPoseableUI_, minimizedPoseableUI_;
  engine::Ref<PoseController> poseController_;
};

}  // namespace brindlow
