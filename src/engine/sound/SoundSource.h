#pragma once

#include <memory>

#include "engine/core/Component.h"
#include "engine/data/Record.h"
#include "engine/sound/SoundClip.h"
#include "engine/sound/SoundMixer.h"

namespace engine {

// Plays one clip or stream at a time at its owner's place, as heard from the main camera. Stops when it is
// switched off.
class SoundSource : public Component {
  RECORD(SoundSource);

  const std::shared_ptr<SoundClip>& Clip() const { return clip_; }
  void SetClip(std::shared_ptr<SoundClip> clip);        // stops
  void SetStream(std::shared_ptr<SoundStream> stream);  // in place of a clip; stops

  void Play();  // from Position(), or anew while it plays
  void Pause();
  void Stop();             // and back to the beginning
  bool IsPlaying() const;  // false as soon as the clip has ended

  int Position() const;  // in samples of one channel; 0 after the end
  void SetPosition(int samples);
  void SetVolume(float volume);  // 0 to 1
  void SetLoops(bool loops);
  // Off: equally loud everywhere, in stereo.
  void SetInSpace(bool inSpace);

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  friend class SoundStage;
  void Apply();  // volume and place to what is being played

  std::shared_ptr<SoundClip> clip_;
  float volume_ = 1;
  bool loops_ = false;
  bool inSpace_ = true;
  std::shared_ptr<SoundMixer::Voice> voice_;
};

}  // namespace engine
