/*
 * Controls one mixer voice and changes its state through the mixer's Locked. A stream gets its
 * voice at once, a clip when SetPosition first needs one, so voice_ may be null while a clip is
 * set. Apply copies volume, looping and place into the voice; the stage repeats it in each frame
 * for sources that play.
 */
#include "engine/sound/SoundSource.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/sound/SoundStage.h"

namespace engine {

COMPONENT(SoundSource, FIELD(clip_), FIELD(volume_), FIELD(loops_), FIELD(inSpace_), METHOD(Play), METHOD(Pause),
          METHOD(Stop))

namespace {

template <class Change>
auto Locked(const Change& change) {
  return SoundStage::Get().mixer.Locked(change);
}

}  // namespace

void SoundSource::OnEnable() {
  SoundStage::Get().Add(*this);
}

void SoundSource::OnDisable() {
  Stop();
  SoundStage::Get().Remove(*this);
}

void SoundSource::SetClip(std::shared_ptr<SoundClip> clip) {
  // Stop needs the old voice to clear its plays flag, so it comes before the pointer is dropped.
  Stop();
  voice_ = nullptr;
  clip_ = std::move(clip);
}

void SoundSource::SetStream(std::shared_ptr<SoundStream> stream) {
  // With clip_ empty, SetPosition does nothing, and Play goes by voice_ alone.
  SetClip(nullptr);
  if (!stream) return;
  voice_ = std::make_shared<SoundMixer::Voice>();
  voice_->stream = std::move(stream);
}

void SoundSource::Play() {
  const bool hasSound = clip_ ? !clip_->Data().IsEmpty() : voice_ != nullptr;
  if (!hasSound || !IsActiveAndEnabled()) return;
  // A playing clip starts over, a paused one goes on from its position. The second call is there
  // to make the voice on the first Play.
  if (IsPlaying()) SetPosition(0);
  if (!voice_) SetPosition(0);
  Apply();
  Locked([&] { SoundStage::Get().mixer.Start(voice_); });
}

void SoundSource::Pause() {
  if (voice_) Locked([&] { voice_->plays = false; });
}

void SoundSource::Stop() {
  Pause();
  if (voice_) SetPosition(0);
}

bool SoundSource::IsPlaying() const {
  return voice_ && Locked([&] { return voice_->plays; });
}

int SoundSource::Position() const {
  return voice_ ? Locked([&] { return static_cast<int>(voice_->position); }) : 0;
}

void SoundSource::SetPosition(int samples) {
  if (!clip_) return;
  if (!voice_) {
    voice_ = std::make_shared<SoundMixer::Voice>();
    voice_->sound = clip_->SharedData();
  }
  Locked([&] { voice_->position = std::clamp(samples, 0, clip_->Length()); });
}

void SoundSource::SetVolume(float volume) {
  volume_ = std::clamp(volume, 0.f, 1.f);
  Apply();
}

void SoundSource::SetLoops(bool loops) {
  loops_ = loops;
  Apply();
}

void SoundSource::SetInSpace(bool inSpace) {
  inSpace_ = inSpace;
  Apply();
}

void SoundSource::Apply() {
  if (!voice_) return;
  float left = volume_, right = volume_;
  if (inSpace_) {
    constexpr float kFullLoudness = 1;  // metres; beyond it halves with each doubling
    constexpr float kWidth = 0.8f;      // the far ear always hears a little
    Pose listener = SoundStage::Listener();
    Vec3 towards = Owner().Position() - listener.position;
    float distance = glm::length(towards);
    float loudness = volume_ * kFullLoudness / std::max(distance, kFullLoudness);
    // The lower bound of 0.2 lets the side fade to the middle as the source nears the listener,
    // instead of jumping between the ears.
    float side = distance > 0 ? glm::dot(towards, listener.rotation * kRight) / std::max(distance, 0.2f) * kWidth : 0;
    // The squares of both ears add up to loudness squared, wherever the source is. At volume 1 and
    // 2 metres to the right, loudness is 0.5 and side 0.8, which gives about 0.16 left and 0.47
    // right.
    left = loudness * std::sqrt((1 - side) * 0.5f);
    right = loudness * std::sqrt((1 + side) * 0.5f);
  }
  Locked([&] {
    voice_->loops = loops_;
    voice_->isStereo = !inSpace_;
    voice_->loudness[0] = left;
    voice_->loudness[1] = right;
  });
}

}  // namespace engine
