/*
 * Records the microphone into a clip and holds a voice chat pause meanwhile. StartRecording takes
 * the pause before it opens the recording, and StopRecording trims and stores the samples, then
 * releases the pause a frame later. Disabling drops both at once, and the unfinished recording
 * leaves no clip.
 */
#include "media/capture/AudioRecorder.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/sound/Microphone.h"

using namespace engine;

namespace brindlow {

COMPONENT(AudioRecorder, FIELD(maximumTime_), METHOD(StartRecording), METHOD(StopRecording))

namespace {
constexpr float kSilence = 0.005f;
constexpr int kLongestClick = 10;  // samples that do not count as audio
}  // namespace

void AudioRecorder::OnWake() {
  canRecordAudio_ = !Microphone::Names().empty();
  if (!canRecordAudio_) return Log::Warning("There are no microphones!");
  // A microphone at 16000 keeps its rate and one at 48000 is held to 44100. A rate of zero or less
  // leaves the default.
  if (const int rate = Microphone::NativeRate(); rate > 0) frequency_ = std::min(rate, FREQUENCY);
}

void AudioRecorder::OnDisable() {
  recording_.reset();
  voiceChatPause_.reset();
}

void AudioRecorder::StartRecording() {
  if (IsRecording() || !canRecordAudio_) return;
  if (!voiceChatPause_) voiceChatPause_.emplace();
  clip_ = nullptr;
  recording_.emplace(frequency_, maximumTime_);
}

void AudioRecorder::StopRecording(bool trimAll) {
  if (!IsRecording()) return;
  SoundData sound = recording_->Take();
  recording_.reset();
  sound.TrimSilence(kSilence, trimAll ? SoundData::Ends::Both : SoundData::Ends::Last);
  clip_ = std::make_shared<SoundClip>(std::move(sound));
  StartRoutine(ResetVoiceChat());
}

Routine AudioRecorder::ResetVoiceChat() {
  co_await NextFrame();
  // A recording started within that frame takes over the existing pause, so it must not be
  // released here.
  if (!IsRecording()) voiceChatPause_.reset();
}

bool AudioRecorder::HasAudio() const {
  // Counted after trimming: 10 samples are still no audio, 11 are.
  return clip_ && clip_->Length() > kLongestClick;
}

Bytes AudioRecorder::GetAudio() const {
  return clip_ ? clip_->Data().EncodeWav() : Bytes();
}

}  // namespace brindlow
