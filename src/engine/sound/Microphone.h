#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/sound/AudioDevices.h"

namespace engine {

// An open microphone, which several parts of the program may share. It is closed when the last of them lets go of it.
// Any thread; opening and closing wait for the system's sound server.
class Microphone {
 public:
  // Those that are there now.
  static std::vector<std::string> Names();
  // Samples a second of the system's choice; 0 when it does not tell.
  static int NativeRate() { return AudioDevices::DefaultRate(AudioDevices::Kind::Microphone); }
  // An empty name: the system's choice. None when it can't be opened, with a message in the log.
  static std::shared_ptr<Microphone> Open(const std::string& name = {});
  ~Microphone();
  // For scripts: every microphone hears these samples, over and over, in place of its own. Empty ends that.
  static void Simulate(std::vector<float> samples);

  bool IsLost() const { return AudioDevices::IsLost(device_); }  // unplugged: nothing more is heard

  // One channel at Sound::kRate, as it comes in. Raised on the microphone's own thread.
  SharedEvent<std::span<const float>> Heard;

 private:
  Microphone() = default;
  void Hear(std::span<float> samples);

  const AudioDevices::Block hear_ = [this](std::span<float> samples) { Hear(samples); };
  uint32_t device_ = 0;
  size_t samplesSimulated_ = 0;
};

}  // namespace engine
