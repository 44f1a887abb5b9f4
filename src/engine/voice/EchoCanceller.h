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
// of the echo, and a suppressor takes the rest. The suppressor also ducks the user's voice while both sides talk, so it
// is bypassed then, provided that the filter has been coping with this room.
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
  bool ShouldBypass(float heard, float filtered, float suppressed, float unsuppressed);  // a block's energies

  std::unique_ptr<SpeexEchoState_, void (*)(SpeexEchoState_*)> filter_;
  std::vector<int16_t> reference_;  // analysed, and waiting for the microphone's block of the same time
  std::unique_ptr<webrtc::AudioProcessing> processing_;
  std::unique_ptr<webrtc::AudioProcessing> bypass_;  // the same processing and delay, but without a reference
  float echoHeard_ = 0, echoFiltered_ = 0;           // recent energy of echo alone, before and after the filter
  int ownVoiceBlocks_ = 0;                           // for so many more, the user counts as talking
  float bypassShare_ = 0;
  std::mutex mutex_;
  std::vector<float> played_;  // one channel, not analysed yet
};

}  // namespace engine
