/*
 * Runs one recording from start to report. RecordVideo passes the settings to the recorder and
 * starts a routine, which waits for the first pictures, tracks progress up to the time limit or an
 * earlier stop, and then waits for the file to be finished. The outcome is either the event with
 * the file name or an error message in the shared state. The count of active recorders rises at
 * the start and falls once at the end.
 */
#include "media/capture/VideoCaptureManager.h"

#include "engine/data/Fields.h"
#include "media/capture/MediaCaptureManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(VideoCaptureManager, FIELD(videoRecorder_).Required(), METHOD(StopRecordingVideo))

void VideoCaptureManager::RecordVideo(double maximumTime, double timeoutTime, bool captureAudio, Camera* camera) {
  if (IsRecording()) return;
  videoRecorder_->SetMaxTime(maximumTime);
  videoRecorder_->SetTimeoutTime(timeoutTime);
  videoRecorder_->SetCaptureAudio(captureAudio);
  if (camera) videoRecorder_->VideoCapture()->SetCaptureCamera(camera);
  StartRoutine(Record());
}

void VideoCaptureManager::StopRecordingVideo() {
  videoRecorder_->StopRecording();
  if (videoRecorder_->RecordingFailed()) state_->errorMessage = videoRecorder_->RecordingErrorMessage();
}

Routine VideoCaptureManager::Record() {
  *state_ = {.isRecording = true};
  if (MediaCaptureManager* media = MediaCaptureManager::Instance) media->IncrementNumberOfActiveVideoRecorders();
  videoRecorder_->StartRecording();
  co_await Until([this] { return !videoRecorder_->IsStarting(); });
  co_await TrackProgress(videoRecorder_->MaxTime(), [this] { return videoRecorder_->IsRecording(); });
  videoRecorder_->StopRecording();
  state_->progress = 1;
  co_await Until([this] { return videoRecorder_->HasStopped(); });
  // A listener of the event may destroy this object. The Ref then turns null, and no member may be
  // touched any more.
  const Ref<VideoCaptureManager> self = this;
  Report();
  if (self) EndRecording();
}

void VideoCaptureManager::Report() {
  const std::filesystem::path file = videoRecorder_->FileName();
  std::error_code missing;
  // On failure file_size returns the largest value, which is also above 0, so the error code has
  // to be checked as well.
  if (videoRecorder_->RecordingCompleted() && std::filesystem::file_size(file, missing) > 0 && !missing)
    OnVideoRecordedWithFilename(file);
  else if (videoRecorder_->RecordingFailed())
    state_->errorMessage = videoRecorder_->RecordingErrorMessage();
  else
    state_->errorMessage = "Video Processing Failed";
}

void VideoCaptureManager::EndRecording() {
  // Both the end of Record and OnDisable come here; the exchange lets only the first of them lower
  // the count.
  if (!std::exchange(state_->isRecording, false)) return;
  if (MediaCaptureManager* media = MediaCaptureManager::Instance) media->DecrementNumberOfActiveVideoRecorders();
}

}  // namespace brindlow
