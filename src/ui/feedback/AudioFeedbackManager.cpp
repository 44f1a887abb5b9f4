/*
 * Plays the sounds of controls through the sources found on its own object at waking. The named
 * calls choose a clip and volume and end in PlayClip, which moves the object to the position and
 * uses the first idle source.
 */
#include "ui/feedback/AudioFeedbackManager.h"

#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/sound/SoundSource.h"

using namespace engine;

namespace brindlow {

COMPONENT(AudioFeedbackManager, FIELD(gazeOverClip_), FIELD(gazeOverVolume_), FIELD(selectClip_), FIELD(selectVolume_),
          FIELD(failClip_), FIELD(failVolume_))

void AudioFeedbackManager::OnWake() {
  instance_ = this;
  for (SoundSource* source : Owner().GetAll<SoundSource>()) audioSources_.emplace_back(source);
}

void AudioFeedbackManager::GazeOver(Vec3 position) {
  PlayClip(gazeOverClip_, gazeOverVolume_, position, false);
}
void AudioFeedbackManager::Tap(Vec3 position) {
  PlayClip(selectClip_, selectVolume_, position, true);
}
void AudioFeedbackManager::Fail(Vec3 position) {
  PlayClip(failClip_, failVolume_, position, true);
}

void AudioFeedbackManager::PlayClip(const Clip& clip, float volume, Vec3 position, bool playOneOnly) {
  Owner().SetLocalPosition(position);
  SoundSource* free = nullptr;
  // The loop goes on after finding an idle source, because a later one may be playing the same
  // clip. If the first is idle and the second still plays the tap, another Tap returns silently,
  // while GazeOver takes the first.
  for (SoundSource* source : audioSources_) {
    if (!source) continue;
    if (!source->IsPlaying())
      free = free ? free : source;
    else if (playOneOnly && source->Clip() == clip)
      return;
  }
  if (!free) return;
  free->SetClip(clip);
  free->SetVolume(volume);
  free->Play();
}

Vec3 AudioFeedbackManager::CameraFront() const {
  const Camera* camera = Camera::Main();
  // Without a main camera the position is the origin.
  return camera ? camera->Owner().Position() + camera->Owner().Forward() * 0.25f : Vec3(0);
}

}  // namespace brindlow
