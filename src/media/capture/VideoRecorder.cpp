/*
 * Drives a video capture through starting, recording, stopping and finishing, with flags that
 * callers poll. Starting and stopping take several frames, so each runs as a routine, and the
 * capture's events only set flags that the stopping routine waits for. Every ending, good or bad,
 * goes through Finish, which switches off the camera and releases the voice chat pause. While that
 * pause is held the recorder counts as busy and refuses a new start.
 */
#include "media/capture/VideoRecorder.h"

#include "engine/core/Log.h"
#include "engine/core/Tasks.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/sound/Microphone.h"

using namespace engine;

namespace brindlow {

COMPONENT(VideoRecorder, FIELD(videoRecorderCamera_).Required(), FIELD(videoCapture_).Required(), FIELD(maximumTime_),
          FIELD(timeoutTime_), FIELD(captureAudio_), METHOD(StartRecording), METHOD(StopRecording))

namespace {
constexpr double kSecondsBeforeTimeout = 1.5;  // from the stop until the time-out begins to run
}

void VideoRecorder::OnWake() {
  FollowHead();
  videoCapture_->OnComplete.Add(this, &VideoRecorder::VideoCapture_OnComplete);
  videoCapture_->OnError.Add(this, &VideoRecorder::VideoCapture_OnError);
}

void VideoRecorder::OnDisable() {
  // The pause is held from the start until Finish, so without it no recording is under way.
  if (!voiceChatPause_) return;
  // The routines can't go on in a disabled component, so the recording is ended here; otherwise
  // HasStopped would never become true and voice chat would stay off.
  StopAllRoutines();
  videoRecordingCompleted_ ? Finish() : Fail("Video Processing Failed");
}

void VideoRecorder::OnDestroy() {
  Owner().World().Destroy(videoRecorderCamera_);
  files_.DeleteAll();
}

// The recording camera sees what the main one sees.
void VideoRecorder::FollowHead() {
  const Camera* head = Camera::Main();
  if (!head || !videoRecorderCamera_) return;
  videoRecorderCamera_->SetParent(&head->Owner(), KeepPose::Local);
  Camera& camera = *videoRecorderCamera_->Get<Camera>();
  camera.SetLayerMask(head->LayerMask());
  camera.SetDistances(head->NearDistance(), head->FarDistance());
  camera.SetBackground(head->Background());
  camera.SetBackgroundColor(head->BackgroundColor());
}

void VideoRecorder::StartRecording() {
  if (voiceChatPause_) return;
  // Set before the check below, so that even a refused start goes through Finish and leaves
  // HasStopped true for a caller that waits for it.
  isRecording_ = isStarting_ = true;
  hasStopped_ = videoRecordingCompleted_ = videoRecordingErrorReceived_ = videoRecordingTimedOut_ = false;
  recordErrorMessage_.clear();
  if (!IsActiveAndEnabled()) return Fail("Failed To Start Recording");
  voiceChatPause_.emplace();
  videoCapture_->SetCaptureAudio(captureAudio_);
  StartRoutine(BeginVideoCommentRecord());
}

Routine VideoRecorder::BeginVideoCommentRecord() {
  FollowHead();
  if (videoRecorderCamera_) videoRecorderCamera_->SetActive(true);
  co_await NextFrame();
  const auto hasMicrophone = [] { return !Microphone::Names().empty(); };
  // Without audio the && ends early and no job is started to look for microphones.
  videoCapture_->SetCaptureMicrophone(captureAudio_ && co_await StartJob(hasMicrophone));
  const bool hasStarted = co_await videoCapture_->StartCapture(files_.NewFile());
  // A stop during the start only cleared isRecording_. Now that the capture runs, it can be
  // stopped properly, which is done below.
  isStarting_ = false;
  if (!hasStarted)
    Fail("Failed To Start Recording");
  else if (!isRecording_)  // stopped meanwhile
    StartRoutine(WaitForRecordingToStop());
}

void VideoRecorder::StopRecording() {
  // The exchange makes repeated stops harmless: only the call that finds isRecording_ true starts
  // the waiting routine. During the start it leaves that to BeginVideoCommentRecord.
  if (std::exchange(isRecording_, false) && !isStarting_) StartRoutine(WaitForRecordingToStop());
}

Routine VideoRecorder::WaitForRecordingToStop() {
  // After an error the capture isn't asked to stop again; the loop below then ends at once.
  if (!videoRecordingErrorReceived_ && !videoCapture_->StopCapture()) {
    Log::Warning("Video recorder failed to finish. {}. Status= {}", "It was not recording",
                 EnumText(videoCapture_->Status()));
    co_return Fail("Video Processing Failed");
  }
  // This pause comes on top of the time-out and is also spent on a file that is ready sooner. With
  // the default of 15 seconds the wait lasts up to about 16.5.
  co_await RealSeconds(kSecondsBeforeTimeout);
  const Stopwatch watch;
  while (!videoRecordingCompleted_ && !videoRecordingErrorReceived_ && watch.Seconds() < timeoutTime_)
    co_await NextFrame();

  if (videoRecordingErrorReceived_) {
    Log::Warning("Video recorder failed to finish. Status= {}", EnumText(videoCapture_->Status()));
    recordErrorMessage_ = "Video Processing Failed";
  } else if (!videoRecordingCompleted_) {
    videoRecordingTimedOut_ = true;
    Log::Warning("Video recorder failed to finish. Status= Timed Out");
    recordErrorMessage_ = "Video Processing Timed Out";
  }
  Finish();
}

// The user is not left to talk on into a recording that is lost.
void VideoRecorder::VideoCapture_OnError(std::string fault) {
  Log::Error("[Video] Recording failed: {}", fault);
  videoRecordingErrorReceived_ = true;
  recordErrorMessage_ = "Video Processing Failed";
  // Also correct during the start: the flag is cleared, and BeginVideoCommentRecord carries on
  // from there.
  StopRecording();
}

void VideoRecorder::Fail(std::string message) {
  videoRecordingErrorReceived_ = true;
  recordErrorMessage_ = std::move(message);
  Finish();
}

void VideoRecorder::Finish() {
  isRecording_ = isStarting_ = false;
  hasStopped_ = true;
  if (videoCapture_) videoCapture_->CancelCapture();
  if (videoRecorderCamera_) videoRecorderCamera_->SetActive(false);
  // Released last, since from here on StartRecording accepts a new recording.
  voiceChatPause_.reset();
}

}  // namespace brindlow
