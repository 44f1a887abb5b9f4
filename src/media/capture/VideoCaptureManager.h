#pragma once

#include <filesystem>

#include "engine/core/Event.h"
#include "engine/data/Record.h"
#include "media/capture/ContinuousMediaCaptureManagerBase.h"
#include "media/capture/VideoRecorder.h"

namespace brindlow {

// One video recording. Its owner destroys its object when it is done with the file, which goes with it.
class VideoCaptureManager : public ContinuousMediaCaptureManagerBase {
  RECORD(VideoCaptureManager);

 public:
  engine::Event<std::filesystem::path> OnVideoRecordedWithFilename;

  // Times in seconds. Without a camera it records the user's view.
  void RecordVideo(double maximumTime, double timeoutTime, bool captureAudio, engine::Camera* camera);
  void StopRecordingVideo();

  int RecordingWidth() const { return videoRecorder_->RecordingWidth(); }
  int RecordingHeight() const { return videoRecorder_->RecordingHeight(); }

 protected:
  void OnDisable() override { EndRecording(); }

 private:
  engine::Routine Record();
  void Report();
  void EndRecording();

  engine::Ref<VideoRecorder> videoRecorder_;
};

}  // namespace brindlow
