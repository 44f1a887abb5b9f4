#pragma once

#include <memory>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/sound/SoundClip.h"

namespace brindlow {

// Plays a sound at its object when that is shown: once, or every `repeatSeconds` until it is hidden.
// In no scene yet.
class PlayAudioOnEnable : public engine::Component {
  RECORD(PlayAudioOnEnable);

 protected:
  void OnEnable() override;
  void OnDisable() override { repeat_.Stop(); }

 private:
  void Play();

  std::shared_ptr<engine::SoundClip> clip_;
  float repeatSeconds_ = 0;
  engine::RoutineHandle repeat_;
};

}  // namespace brindlow
