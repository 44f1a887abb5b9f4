#pragma once

#include <memory>
#include <optional>

#include "engine/core/Component.h"
#include "engine/data/Bytes.h"
#include "engine/data/Record.h"
#include "engine/sound/MicrophoneRecording.h"
#include "engine/sound/SoundClip.h"
#include "media/capture/VoiceChatPause.h"

namespace brindlow {

// Records the user's voice from the system's microphone, with voice chat off meanwhile.
class AudioRecorder : public engine::Component {
  RECORD(AudioRecorder);

 public:
  static constexpr int FREQUENCY = 44100;  // the highest sample rate used

  void StartRecording();  // does nothing while recording, or without a microphone
  // Silence is trimmed from the end, and with `trimAll` from the beginning too.
  void StopRecording(bool trimAll);

  bool IsRecording() const { return recording_.has_value(); }
  int MaxTime() const { return maximumTime_; }  // seconds; what comes later is not kept
  void SetMaxTime(int seconds) { maximumTime_ = seconds; }

  const std::shared_ptr<engine::SoundClip>& Clip() const { return clip_; }  // the last recording
  void SetClip(std::shared_ptr<engine::SoundClip> clip) { clip_ = std::move(clip); }
  bool HasAudio() const;

  // No caller yet.
  bool CanRecordAudio() const { return canRecordAudio_; }
  engine::Bytes GetAudio() const;  // the clip as a WAV file; empty without one

 protected:
  void OnWake() override;
  void OnDisable() override;

 private:
  engine::Routine ResetVoiceChat();

  int maximumTime_ = 30;
  int frequency_ = FREQUENCY;
  bool canRecordAudio_ = false;
  std::optional<engine::MicrophoneRecording> recording_;
  std::optional<VoiceChatPause> voiceChatPause_;
  std::shared_ptr<engine::SoundClip> clip_;
};

}  // namespace brindlow
