#pragma once

#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "media/capture/AudioRecorder.h"
#include "media/capture/ContinuousMediaCaptureManagerBase.h"

namespace brindlow {

// One audio recording. It destroys its own object when it has ended: watch it through SharedState.
class AudioCaptureManager : public ContinuousMediaCaptureManagerBase {
  RECORD(AudioCaptureManager);

 public:
  engine::Event<const engine::Bytes&, std::shared_ptr<engine::SoundClip>>
      OnAudioRecorded;  // as a WAV file, and to play

  void RecordAudio(int maximumSeconds);
  void StopRecordingAudio() { audioRecorder_->StopRecording(true); }

 protected:
  void OnDisable() override { state_->isRecording = false; }

 private:
  engine::Routine Record();

  engine::Ref<AudioRecorder> audioRecorder_;
};

}  // namespace brindlow
