#pragma once

#include <memory>
#include <mutex>
#include <span>
#include <vector>

#include "engine/core/Event.h"
#include "engine/sound/SoundData.h"
#include "engine/sound/SoundStream.h"

namespace engine {

// Mixes everything that is being played, on the sound device's thread.
class SoundMixer {
 public:
  // What one source plays. Its members are guarded by the mixer's lock.
  struct Voice {
    std::shared_ptr<const SoundData> sound;
    std::shared_ptr<SoundStream> stream;  // in place of `sound`
    double position = 0;                  // in samples of one channel
    bool plays = false;
    bool loops = false;
    bool isStereo = false;       // each ear gets its own channel; else both get the mean of all
    float loudness[2] = {0, 0};  // wanted for each ear
    float heard[2] = {-1, -1};   // the same at the end of the last block; below 0 before the first
    double heardUpTo = 0;        // the position there
  };

  template <class Change>
  auto Locked(const Change& change) {
    std::lock_guard lock(mutex_);
    return change();
  }
  void Start(const std::shared_ptr<Voice>& voice);  // under the lock

  void Mix(std::span<float> stereo);

  SharedEvent<std::span<const float>> Played;

 private:
  std::mutex mutex_;
  std::vector<std::shared_ptr<Voice>> voices_;
  std::vector<float> streamed_;  // one stream's part of a block
};

}  // namespace engine
