#pragma once

#include <memory>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class SoundClip;
class SoundSource;
}  // namespace engine

namespace brindlow {

// The one player of the sounds that controls make.
class BaseAudioFeedbackManager : public engine::Component {
  RECORD(BaseAudioFeedbackManager);

 public:
  static constexpr int kOrder = -400;  // before the controls
  using Clip = std::shared_ptr<engine::SoundClip>;

  // Positions are in the world. A tap or failure sound is not restarted while it plays.
  void GazeOver(engine::Vec3 position);
  void Tap(engine::Vec3 position);
  void Tap() { Tap(CameraFront()); }
  void Fail(engine::Vec3 position);
  void Fail() { Fail(CameraFront()); }
  void PlayClip(const Clip& clip, engine::Vec3 position) { PlayClip(clip, 1, position, false); }
  // Silent when every source is busy.
  virtual void PlayClip(const Clip& clip, float volume, engine::Vec3 position, bool playOneOnly);

  engine::Vec3 CameraFront() const;  // a little in front of the eyes

 protected:
  void OnWake() override;

  static inline engine::Ref<BaseAudioFeedbackManager> instance_;  // the one that woke last

 private:
  Clip gazeOverClip_;
  float gazeOverVolume_ = 0.2f;
  Clip selectClip_;
  float selectVolume_ = 0.8f;
  Clip failClip_;
  float failVolume_ = 0.8f;
  std::vector<engine::Ref<engine::SoundSource>> audioSources_;  // on its own object
};

// Plays each sound at the position of its control.
class AudioFeedbackManager : public BaseAudioFeedbackManager {
  RECORD(AudioFeedbackManager);

 public:
  // None before one has woken.
  static AudioFeedbackManager* Instance();

  using BaseAudioFeedbackManager::PlayClip;
  void PlayClip(const Clip& clip, float volume, engine::Vec3 position, bool playOneOnly) override;
};

}  // namespace brindlow
