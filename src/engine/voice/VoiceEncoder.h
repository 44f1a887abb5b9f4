#pragma once

#include <memory>
#include <span>

#include "engine/voice/VoicePacket.h"

struct OpusEncoder;

namespace engine {

// Codes speech with Opus. Each packet also carries a coarse copy of the one before (forward error correction).
class VoiceEncoder {
 public:
  VoiceEncoder();
  VoicePacket Encode(std::span<const float, VoicePacket::kSamples> frame);  // not numbered yet
  void Reset();  // nothing of what was coded so far gets into later packets

 private:
  std::unique_ptr<OpusEncoder, void (*)(OpusEncoder*)> opus_;
};

}  // namespace engine
