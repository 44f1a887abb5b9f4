#pragma once

#include <memory>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"

namespace engine {
class UiText;
}  // namespace engine

namespace brindlow {

class ButtonBehaviour;
class PathRecorderGroup;

// The page of a running recording: its time, and the buttons that complete and cancel it. It starts the recording's
// video.
class PathAnalysisPageMonitorRecording : public engine::Component {
  RECORD(PathAnalysisPageMonitorRecording);

 public:
  // The recording of a motion analysis can't be completed before the analysis is.
  void MonitorRecorderGroup(const std::shared_ptr<PathRecorderGroup>& group, bool isCMARecording);
  void OnCompleteRecordingButtonPressed();
  void OnCancelRecordingButtonPressed();

 protected:
  void OnUpdate() override;

 private:
  void UpdateCompleteButton();

  engine::Ref<engine::UiText> elapsedTimeText_, maximumTimeText_;
  engine::Ref<ButtonBehaviour> completeButton_;
  std::weak_ptr<PathRecorderGroup> linkedRecorderGroup_;
  bool isCMARecording_ = false;
};

}  // namespace brindlow
