#pragma once

#include <memory>
#include <mutex>
#include <span>
#include <vector>

#include "engine/sound/Sound.h"

struct SpeexEchoState_;
namespace webrtc {
class AudioProcessing;
}

namespace engine {

// Cleans a microphone's sound of what the loudspeakers played, and of steady noise. A linear filter subtracts most
// of the echo, and a suppressor takes the rest. The suppressor alone ducks the user's voice while both sides talk.
class EchoCanceller {
 public:
  static constexpr int kBlock = Sound::kRate / 100;

  EchoCanceller();
  ~EchoCanceller();

  void AddPlayed(std::span<const float> stereo);  // any thread
  bool Clean(std::span<float, kBlock> block);     // one thread; true when it holds speech

 private:
  void AnalysePlayed();
  void SubtractEcho(std::span<float, kBlock> block);

  std::unique_ptr<SpeexEchoState_, void (*)(SpeexEchoState_*)> filter_;
  std::vector<int16_t> reference_;  // analysed, and waiting for the microphone's block of the same time
  std::unique_ptr<webrtc::AudioProcessing> processing_;
  std::mutex mutex_;
  std::vector<float> played_;  // one channel, not analysed yet
};

}  // namespace engine
