/*
 * Wraps one Opus encoder that lives as long as the object. Frames must go through Encode in the
 * order they were spoken, since Opus builds on the earlier ones until Reset clears that history.
 */
#include "engine/voice/VoiceEncoder.h"

#include <opus/opus.h>

namespace engine {

VoiceEncoder::VoiceEncoder()
    : opus_(opus_encoder_create(Sound::kRate, 1, OPUS_APPLICATION_VOIP, nullptr), opus_encoder_destroy) {
  if (!opus_) throw std::bad_alloc();
  opus_encoder_ctl(opus_.get(), OPUS_SET_BITRATE(32000));
  opus_encoder_ctl(opus_.get(), OPUS_SET_SIGNAL(OPUS_SIGNAL_VOICE));
  opus_encoder_ctl(opus_.get(), OPUS_SET_COMPLEXITY(5));
  opus_encoder_ctl(opus_.get(), OPUS_SET_INBAND_FEC(1));
  // Belongs with the line above: Opus spends bits on the spare copy only when it is told to expect
  // loss.
  opus_encoder_ctl(opus_.get(), OPUS_SET_PACKET_LOSS_PERC(15));
}

VoicePacket VoiceEncoder::Encode(std::span<const float, VoicePacket::kSamples> frame) {
  VoicePacket packet{.opus = Bytes(VoicePacket::kMaxOpusSize)};
  const int size = opus_encode_float(opus_.get(), frame.data(), VoicePacket::kSamples, packet.opus.data(),
                                     VoicePacket::kMaxOpusSize);
  // Cuts the buffer to the bytes written. Opus reports errors as negative numbers, which leave an
  // empty payload.
  packet.opus.resize(std::max(size, 0));
  return packet;
}

void VoiceEncoder::Reset() {
  opus_encoder_ctl(opus_.get(), OPUS_RESET_STATE);
}

}  // namespace engine
