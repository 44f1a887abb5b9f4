#pragma once

#include <optional>
#include <vector>

#include "engine/core/Clock.h"
#include "engine/core/Tasks.h"
#include "engine/sound/AudioDevices.h"
#include "engine/sound/SoundMixer.h"

namespace engine {

// Plays the mix on the system's sound device, and on another one when that is lost. Without a device, the mix is made
// once a frame and dropped, so that the sources advance.
class SoundOutput {
 public:
  explicit SoundOutput(SoundMixer& mixer) : fill_([&mixer](std::span<float> stereo) { mixer.Mix(stereo); }) {}
  ~SoundOutput() { Close(); }

  void Use(bool on);
  void Update(double seconds);  // once a frame

 private:
  void Open();
  void Close();
  void MixSilently(double seconds);

  const AudioDevices::Block fill_;
  bool isUsed_ = true;
  bool hasTried_ = false;
  Stopwatch sinceTry_;
  std::optional<Job<uint32_t>> opening_;
  uint32_t device_ = 0;
  double owed_ = 0;  // samples that a device would have taken by now
  std::vector<float> dropped_;
};

}  // namespace engine
