#pragma once

#include <array>
#include <atomic>
#include <mutex>
#include <span>
#include <vector>

#include "engine/voice/EchoCanceller.h"
#include "engine/voice/VoiceEncoder.h"

namespace engine {

struct alignas(8) VoicePlayerState {
  bool isSpeaking = false;
  float amplitude = 0;  // the peak of the last 20 ms, 0 to 1
};

// Turns a microphone's samples into packets, but only while somebody speaks. Any thread.
class VoiceCapture {
 public:
  void AddPlayed(std::span<const float> stereo) { echoCanceller_.AddPlayed(stereo); }
  void AddHeard(std::span<const float> mono);

  void SetSending(bool isSending);  // off: drops the packets that wait, and makes none
  std::vector<VoicePacket> TakePackets();
  VoicePlayerState State() const { return state_; }

 private:
  void FinishFrame();

  std::mutex hearing_;  // two microphones overlap for a moment when one replaces the other
  EchoCanceller echoCanceller_;
  VoiceEncoder encoder_;
  std::array<float, VoicePacket::kSamples> frame_{};
  size_t filled_ = 0;
  int hangover_ = 0;  // frames still to send if no more speech comes

  std::mutex sending_;
  std::vector<VoicePacket> packets_;
  uint16_t sequence_ = 0;
  std::atomic<bool> isSending_ = false;
  std::atomic<VoicePlayerState> state_;
  static_assert(decltype(state_)::is_always_lock_free);
};

}  // namespace engine
