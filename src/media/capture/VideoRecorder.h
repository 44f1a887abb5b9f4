#pragma once

#include <filesystem>
#include <optional>
#include <string>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/media/VideoCapture.h"
#include "media/capture/TemporaryVideos.h"
#include "media/capture/VoiceChatPause.h"

namespace brindlow {

// Records what the user sees into a temporary file, with voice chat off meanwhile. Its files go with it: upload or
// copy them before it is destroyed.
class VideoRecorder : public engine::Component {
  RECORD(VideoRecorder);

 public:
  void StartRecording();  // does nothing until the recording before has stopped
  void StopRecording();   // the file is finished later: wait for HasStopped

  double MaxTime() const { return maximumTime_; }  // seconds; the caller stops it then
  void SetMaxTime(double seconds) { maximumTime_ = seconds; }
  void SetTimeoutTime(double seconds) { timeoutTime_ = seconds; }
  void SetCaptureAudio(bool on) { captureAudio_ = on; }
  engine::VideoCapture* VideoCapture() const { return videoCapture_; }
  int RecordingWidth() const { return videoCapture_->FrameSize().x; }
  int RecordingHeight() const { return videoCapture_->FrameSize().y; }

  bool IsRecording() const { return isRecording_; }
  bool IsStarting() const { return isStarting_; }  // it counts as recording, but no picture is taken yet
  bool HasStopped() const { return hasStopped_; }
  bool RecordingCompleted() const { return videoRecordingCompleted_; }
  bool RecordingFailed() const { return videoRecordingErrorReceived_ || videoRecordingTimedOut_; }
  const std::string& RecordingErrorMessage() const { return recordErrorMessage_; }
  const std::filesystem::path& FileName() const { return videoCapture_->LastVideoFile(); }  // empty until completed

  // No caller yet.
  double TimeoutTime() const { return timeoutTime_; }  // seconds allowed for finishing the file
  bool CaptureAudio() const { return captureAudio_; }
  void SetRecordingErrorMessage(std::string message) { recordErrorMessage_ = std::move(message); }

 protected:
  void OnWake() override;
  void OnDisable() override;
  void OnDestroy() override;

 private:
  engine::Routine BeginVideoCommentRecord();
  engine::Routine WaitForRecordingToStop();
  void VideoCapture_OnComplete() { videoRecordingCompleted_ = true; }
  void VideoCapture_OnError(std::string fault);
  void FollowHead();
  void Fail(std::string message);
  void Finish();

  engine::Ref<engine::SceneObject> videoRecorderCamera_;  // active only while recording
  engine::Ref<engine::VideoCapture> videoCapture_;
  double maximumTime_ = 15;
  double timeoutTime_ = 15;
  bool captureAudio_ = true;

  bool isRecording_ = false;
  bool isStarting_ = false;
  bool hasStopped_ = false;
  bool videoRecordingCompleted_ = false;
  bool videoRecordingErrorReceived_ = false;
  bool videoRecordingTimedOut_ = false;
  std::string recordErrorMessage_;
  TemporaryVideos files_;
  std::optional<VoiceChatPause> voiceChatPause_;  // from the start until it has stopped
};

}  // namespace brindlow
