#include "ui/feedback/AudioFeedbackManager.h"

#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/sound/SoundSource.h"

using namespace engine;

namespace brindlow {

FIELDS(BaseAudioFeedbackManager, FIELD(gazeOverClip_), FIELD(gazeOverVolume_), FIELD(selectClip_), FIELD(selectVolume_),
       FIELD(failClip_), FIELD(failVolume_))
COMPONENT(AudioFeedbackManager, BASE(BaseAudioFeedbackManager))

void BaseAudioFeedbackManager::OnWake() {
  instance_ = this;
  for (SoundSource* source : Owner().GetAll<SoundSource>()) audioSources_.emplace_back(source);
}

void BaseAudioFeedbackManager::GazeOver(Vec3 position) {
  PlayClip(gazeOverClip_, gazeOverVolume_, position, false);
}
void BaseAudioFeedbackManager::Tap(Vec3 position) {
  PlayClip(selectClip_, selectVolume_, position, true);
}
void BaseAudioFeedbackManager::Fail(Vec3 position) {
  PlayClip(failClip_, failVolume_, position, true);
}

void BaseAudioFeedbackManager::PlayClip(const Clip& clip, float volume, Vec3, bool playOneOnly) {
  SoundSource* free = nullptr;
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

Vec3 BaseAudioFeedbackManager::CameraFront() const {
  const Camera* camera = Camera::Main();
  return camera ? camera->Owner().Position() + camera->Owner().Forward() * 0.25f : Vec3(0);
}

AudioFeedbackManager* AudioFeedbackManager::Instance() {
  return dynamic_cast<AudioFeedbackManager*>(instance_.Get());
}

void AudioFeedbackManager::PlayClip(const Clip& clip, float volume, Vec3 position, bool playOneOnly) {
  Owner().SetLocalPosition(position);
  BaseAudioFeedbackManager::PlayClip(clip, volume, position, playOneOnly);
}

}  // namespace brindlow
