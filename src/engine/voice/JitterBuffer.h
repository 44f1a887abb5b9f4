#pragma once

#include <array>
#include <map>
#include <memory>
#include <span>

#include "engine/voice/VoicePacket.h"

struct OpusDecoder;

namespace engine {

// Turns one speaker's packets, which come late, out of order or not at all, into steady sound. It knows no clock but
// the samples taken from it. The delay grows when packets come late, and shrinks again when they don't.
class JitterBuffer {
 public:
  JitterBuffer();

  void Add(VoicePacket packet);
  void MixInto(std::span<float> mono);

  // The longest stretch, in samples, that neither arrived nor could be rebuilt from the packet after it.
  int LongestLoss() const { return longestLoss_ * VoicePacket::kSamples; }

 private:
  using Frame = std::array<float, VoicePacket::kSamples>;
  static constexpr int kLeastDepth = 3;  // packets: the one to play, its successor for repairs, one for jitter

  bool StartWhenFilled(size_t samples);
  void MakeFrame();
  void DecodeNext();
  void BridgeUnderrun();
  void Decode(const VoicePacket* packet, bool previousFrame);
  bool IsTooDeep();
  void SkipFrame();

  std::unique_ptr<OpusDecoder, void (*)(OpusDecoder*)> opus_;
  std::map<int64_t, VoicePacket> packets_;  // by unwrapped sequence number
  int64_t next_ = 0;
  bool hasPlayed_ = false;
  bool isPlaying_ = false;
  size_t samplesWaited_ = 0;
  Frame frame_{};
  size_t position_ = VoicePacket::kSamples;  // in frame_

  int targetDepth_ = kLeastDepth;
  int bridged_ = 0;  // frames made up since the buffer ran empty
  int strays_ = 0;   // packets in a row whose numbers fit nowhere
  int framesTooDeep_ = 0, framesInTime_ = 0;
  int loss_ = 0, longestLoss_ = 0;  // frames
};

}  // namespace engine
