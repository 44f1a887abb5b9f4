/*
 * Runs one audio recording as a routine, from the microphone to a WAV file. It waits until the
 * time is up or the recorder has stopped, then encodes the clip in a job and raises the event. The
 * shared state stays marked as recording until then, and the object is destroyed last.
 */
#include "media/capture/AudioCaptureManager.h"

#include "engine/core/Tasks.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"

using namespace engine;

namespace brindlow {

COMPONENT(AudioCaptureManager, FIELD(audioRecorder_).Required(), METHOD(StopRecordingAudio))

void AudioCaptureManager::RecordAudio(int maximumSeconds) {
  if (IsRecording()) return;
  audioRecorder_->SetMaxTime(maximumSeconds);
  StartRoutine(Record());
}

Routine AudioCaptureManager::Record() {
  *state_ = {.isRecording = true};
  audioRecorder_->StartRecording();
  co_await TrackProgress(audioRecorder_->MaxTime(), [this] { return audioRecorder_->IsRecording(); });
  // Needed when the time has run out; after an earlier stop it does nothing.
  StopRecordingAudio();
  if (audioRecorder_->HasAudio()) {
    const std::shared_ptr<SoundClip> clip = audioRecorder_->Clip();
    const auto encode = [sound = clip->SharedData()] { return sound->EncodeWav(); };
    const Bytes wav = co_await StartJob(encode);
    OnAudioRecorded(wav, clip);
    co_await NextFrame();
  } else {
    state_->errorMessage = "No Audio Recorded";
  }
  state_->isRecording = false;
  Owner().World().Destroy(&Owner());
}

}  // namespace brindlow
