#pragma once

#include <memory>

#include "engine/sound/SoundData.h"

namespace engine {

// Records the system's microphone from its construction on. The device is opened and closed on a worker; when it can't
// be opened, nothing is heard.
class MicrophoneRecording {
 public:
  MicrophoneRecording(int rate, double longestSeconds);
  ~MicrophoneRecording();
  MicrophoneRecording(const MicrophoneRecording&) = delete;

  SoundData Take();  // one channel; ends the recording

 private:
  struct State;
  std::shared_ptr<State> state_;
};

}  // namespace engine
