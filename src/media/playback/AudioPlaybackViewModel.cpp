/*
 * Plays a clip from a remembered sample position: Play seeks to it, and a routine updates it every
 * frame while the source plays. The base class keeps the state and the buttons. Show comes first,
 * as it sets the clip and the length by which the slider's value is divided.
 */
#include "media/playback/AudioPlaybackViewModel.h"

#include "engine/data/Fields.h"

using namespace engine;

namespace brindlow {

COMPONENT(AudioPlaybackViewModel, BASE(MediaControllerViewModel), FIELD(audioSource_).Required(),
          METHOD(OnPlayButtonPressed), METHOD(OnPauseButtonPressed), METHOD(OnStopButtonPressed))

void AudioPlaybackViewModel::Show(std::shared_ptr<SoundClip> clip) {
  monitor_.Stop();
  length_ = clip ? clip->Length() : 0;
  desiredPlaybackResumeTime_ = 0;
  audioSource_->SetClip(std::move(clip));
  MediaControllerViewModel::Show();
}

void AudioPlaybackViewModel::Play() {
  monitor_.Stop();
  audioSource_->Pause();  // else it would begin anew
  audioSource_->SetPosition(desiredPlaybackResumeTime_);
  MediaControllerViewModel::Play();
  audioSource_->Play();
  monitor_ = StartRoutine(MonitorPlayback());
}

void AudioPlaybackViewModel::Pause() {
  // A source that was disabled first has lost its position: the one that MonitorPlayback read last is kept.
  if (audioSource_ && audioSource_->IsPlaying()) {
    audioSource_->Pause();
    desiredPlaybackResumeTime_ = audioSource_->Position();
  }
  MediaControllerViewModel::Pause();
}

void AudioPlaybackViewModel::Stop() {
  desiredPlaybackResumeTime_ = 0;
  audioSource_->Stop();
  MediaControllerViewModel::Stop();
  SetSlider(0);
}

Routine AudioPlaybackViewModel::MonitorPlayback() {
  while (audioSource_->IsPlaying()) {
    desiredPlaybackResumeTime_ = audioSource_->Position();
    // Sample 22050 of 88200 puts the slider at 0.25.
    SetSlider(static_cast<float>(desiredPlaybackResumeTime_) / static_cast<float>(length_));
    co_await NextFrame();
  }
  // Still Playing means that the clip ran out. After Pause the state is Paused, and a Stop here
  // would lose the place to resume from.
  if (State() == MediaState::Playing) Stop();
}

}  // namespace brindlow
