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
  audioSources_ = Owner().GetAll<SoundSource>();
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
  const auto plays = [&clip](const SoundSource* source) { return source->IsPlaying() && source->Clip() == clip; };
  if (playOneOnly && std::ranges::any_of(audioSources_, plays)) return;
  const auto free = std::ranges::find_if_not(audioSources_, &SoundSource::IsPlaying);
  if (free == audioSources_.end()) return;
  (*free)->SetClip(clip);
  (*free)->SetVolume(volume);
  (*free)->Play();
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
