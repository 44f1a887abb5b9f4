/*
 * Converts a voice packet to and from the bytes that travel.
 */
#include "engine/voice/VoicePacket.h"

#include <opus/opus.h>

namespace engine {
namespace {
constexpr size_t kHeaderSize = 3;
}

Bytes VoicePacket::Write() const {
  // Low byte first: sequence 258 becomes 2, 1.
  Bytes bytes{static_cast<uint8_t>(sequence), static_cast<uint8_t>(sequence >> 8), endsTalkSpurt};
  bytes.insert(bytes.end(), opus.begin(), opus.end());
  return bytes;
}

std::optional<VoicePacket> VoicePacket::Read(std::span<const uint8_t> bytes) {
  // Accepts 4 to 403 bytes, so a packet with an empty payload is refused, and a flag other than 0
  // or 1 too.
  if (bytes.size() <= kHeaderSize || bytes.size() > kHeaderSize + kMaxOpusSize || bytes[2] > 1) return std::nullopt;
  const auto opus = bytes.subspan(kHeaderSize);
  // Opus returns a negative number for a broken frame, which fails this test as well as a wrong
  // duration does.
  if (opus_packet_get_nb_samples(opus.data(), static_cast<int>(opus.size()), Sound::kRate) != kSamples)
    return std::nullopt;
  return VoicePacket{static_cast<uint16_t>(bytes[0] | bytes[1] << 8), bytes[2] == 1, Bytes(opus.begin(), opus.end())};
}

}  // namespace engine
