#pragma once

#include <memory>
#include <vector>

#include "engine/math/Types.h"
#include "engine/sound/SoundMixer.h"
#include "engine/sound/SoundOutput.h"

namespace engine {

class Object;
class SoundSource;

// The scene's sound sources, and the mixer and output that they share.
class SoundStage {
 public:
  static SoundStage& Get();

  void Add(SoundSource& source);
  void Remove(SoundSource& source);
  static Pose Listener();  // the main camera's pose

  SoundMixer mixer;
  SoundOutput output{mixer};

 private:
  void Update();

  std::vector<SoundSource*> sources_;  // that are on
  std::unique_ptr<Object> step_;       // owner of the step in each frame; there while there are sources
};

}  // namespace engine
