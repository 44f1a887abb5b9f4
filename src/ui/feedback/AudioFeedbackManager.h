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

// The one player of the sounds that controls make, each at its control's position.
class AudioFeedbackManager : public engine::Component {
  RECORD(AudioFeedbackManager);

 public:
  static AudioFeedbackManager* Instance() { return instance_; }  // none before one has woken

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

 private:
  static inline engine::Ref<AudioFeedbackManager> instance_;  // the one that woke last

  Clip gazeOverClip_;
  float gazeOverVolume_ = 0.2f;
  Clip selectClip_;
  float selectVolume_ = 0.8f;
  Clip failClip_;
  float failVolume_ = 0.8f;
  std::vector<engine::Ref<engine::SoundSource>> audioSources_;  // on its own object
};

using BaseAudioFeedbackManager = AudioFeedbackManager;

}  // namespace brindlow
