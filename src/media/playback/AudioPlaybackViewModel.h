/*
 * Declares a player that adds a sound source and a resume position to the shared buttons and
 * state.
 */
#pragma once

#include <memory>

#include "engine/sound/SoundSource.h"
#include "media/playback/MediaControllerViewModel.h"

namespace brindlow {

// Plays an audio clip. Switched off, it pauses.
class AudioPlaybackViewModel : public MediaControllerViewModel {
  RECORD(AudioPlaybackViewModel);

 public:
  void Show(std::shared_ptr<engine::SoundClip> clip);
  void Play() override;
  void Pause() override;
  void Stop() override;

  void OnPlayButtonPressed() { Play(); }
  void OnPauseButtonPressed() { Pause(); }
  void OnStopButtonPressed() { Stop(); }

 protected:
  void OnDisable() override { Pause(); }

 private:
  engine::Routine MonitorPlayback();

  engine::Ref<engine::SoundSource> audioSource_;
  // Kept so that Show and Play can end the routine before the clip or position changes.
  engine::RoutineHandle monitor_;
  int length_ = 0;  // both in samples
  // Where the next Play begins: 0 after Show or Stop.
  int desiredPlaybackResumeTime_ = 0;
};

}  // namespace brindlow
