#pragma once

#include <memory>

#include "engine/sound/SoundData.h"

namespace engine {

// Keeps what the system's microphone hears from now on. The device is opened and closed on a worker; when it can't be
// opened, nothing is heard.
class MicrophoneRecording {
 public:
  MicrophoneRecording(int rate, double longestSeconds);
  ~MicrophoneRecording();
  MicrophoneRecording(const MicrophoneRecording&) = delete;

  SoundData Take();  // one channel; nothing more is kept afterwards

 private:
  struct State;
  std::shared_ptr<State> state_;
};

}  // namespace engine
