/*
 * Plays the clip through the audio manager on enabling and, if the interval is above zero, starts
 * a routine that repeats it until disabling stops it.
 */
#include "experiences/snapshots/figure/PlayAudioOnEnable.h"

#include "engine/data/Fields.h"
#include "ui/feedback/AudioFeedbackManager.h"

namespace brindlow {

COMPONENT(PlayAudioOnEnable, FIELD(clip_).Required(), FIELD(repeatSeconds_))

void PlayAudioOnEnable::OnEnable() {
  Play();
  if (repeatSeconds_ > 0)
    repeat_ = CallEvery(
        repeatSeconds_, [this] { Play(); }, repeatSeconds_);
}

void PlayAudioOnEnable::Play() {
  if (AudioFeedbackManager* sounds = AudioFeedbackManager::Instance()) sounds->PlayClip(clip_, Owner().Position());
}

}  // namespace brindlow
