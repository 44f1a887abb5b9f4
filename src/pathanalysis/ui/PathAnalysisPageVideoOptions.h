#pragma once

#include <memory>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/scene/Template.h"

namespace engine {
class Toggle;
}  // namespace engine

namespace brindlow {

class AlternativeVideoViewIndicator;
class ButtonBehaviour;

// Chooses from where a path's video is seen, places the external camera, and starts a video of the playback.
class PathAnalysisPageVideoOptions : public engine::Component {
  RECORD(PathAnalysisPageVideoOptions);

 public:
  void Show();
  AlternativeVideoViewIndicator* CurrentAlternativeViewIndicator() const { return currentAlternativeViewIndicator_; }
  bool AlternativeViewToggleValue() const;

  void OnHeadViewToggleValueChange(bool isOn);
  void OnAlternativeViewToggleValueChanged(bool isOn);
  void OnSelectCameraViewButtonPressed();  // puts the external camera at the user's head, with its direction
  void OnRecordVideoButtonPressed();       // asks first for a long path
  void RecordVideo();
  void OnCancelRecordingVideoButtonPressed();
  void OnMuteUnmuteMicrophoneButtonPressed();
  void OnCloseButtonPressed();

 private:
  void ShowIndicator();
  void HideIndicator();

  engine::Ref<engine::Toggle> headViewToggle_, alternativeViewToggle_;
  engine::Ref<ButtonBehaviour> selectCameraViewButton_;
  engine::Ref<engine::SceneObject> recordVideoButton_;
  std::shared_ptr<engine::Template> alternativeViewIndicatorTemplate_;
  engine::Ref<AlternativeVideoViewIndicator> currentAlternativeViewIndicator_;
};

}  // namespace brindlow
