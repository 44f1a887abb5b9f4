#pragma once

#include <cstdint>
#include <optional>
#include <span>

#include "engine/data/Bytes.h"
#include "engine/sound/Sound.h"

namespace engine {

// 20 ms of one person's voice. On the wire: the sequence number (16 bits, little-endian), a flag byte, one Opus frame.
struct VoicePacket {
  static constexpr int kSamples = Sound::kRate / 50;
  static constexpr size_t kMaxOpusSize = 400;

  uint16_t sequence = 0;  // counts the packets sent, so a pause leaves no hole
  bool endsTalkSpurt = false;
  Bytes opus;

  Bytes Write() const;
  static std::optional<VoicePacket> Read(std::span<const uint8_t> bytes);  // none when it is malformed
};

}  // namespace engine
