/*
 * Holds the sources that are switched on and runs one step before rendering, which places the
 * playing ones anew and then updates the output. The first source adds the step and the last one
 * to leave ends it, so the output isn't updated without sources.
 */
#include "engine/sound/SoundStage.h"

#include "engine/core/World.h"
#include "engine/render/Camera.h"
#include "engine/sound/Sound.h"
#include "engine/sound/SoundSource.h"

namespace engine {

SharedEvent<std::span<const float>>& Sound::Played() {
  return SoundStage::Get().mixer.Played;
}
void Sound::UseDevice(bool on) {
  SoundStage::Get().output.Use(on);
}

SoundStage& SoundStage::Get() {
  static SoundStage stage;
  return stage;
}

void SoundStage::Add(SoundSource& source) {
  if (sources_.empty()) {
    step_ = std::make_unique<Object>();
    World::Get().AddStep(Phase::BeforeRender, step_.get(), [this] { Update(); });
  }
  sources_.push_back(&source);
}

void SoundStage::Remove(SoundSource& source) {
  std::erase(sources_, &source);
  if (sources_.empty()) step_ = nullptr;
}

Pose SoundStage::Listener() {
  const Camera* camera = Camera::Main();
  return camera ? Pose{camera->Owner().Position(), camera->Owner().Rotation()} : Pose{};
}

void SoundStage::Update() {
  // A playing source needs this even when untouched, as it or the camera may have moved.
  for (SoundSource* source : sources_)
    if (source->IsPlaying()) source->Apply();
  output.Update(Clock::RealStep());
}

}  // namespace engine
