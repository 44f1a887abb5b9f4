/*
 * Gathers microphone samples into frames, cleans each in two blocks, and encodes it while someone
 * speaks and sending is on. hearing_ covers AddHeard and FinishFrame, sending_ the packet queue,
 * and where both are needed hearing_ is taken first.
 */
#include "engine/voice/VoiceCapture.h"

namespace engine {
namespace {

constexpr int kHangoverFrames = 20;  // keeps the ends of words and the short pauses between them
constexpr float kQuietestSpeech = 0.005f;
constexpr size_t kMostWaitingPackets = 50;

}  // namespace

void VoiceCapture::AddHeard(std::span<const float> mono) {
  const std::lock_guard lock(hearing_);
  for (const float sample : mono) {
    frame_[filled_++] = std::isfinite(sample) ? std::clamp(sample, -1.f, 1.f) : 0;
    if (filled_ == frame_.size()) FinishFrame();
  }
}

void VoiceCapture::FinishFrame() {
  filled_ = 0;
  bool hasSpeech = echoCanceller_.Clean(std::span(frame_).first<EchoCanceller::kBlock>());
  // The second half is cleaned in any case, since |= doesn't short-circuit as || would.
  hasSpeech |= echoCanceller_.Clean(std::span(frame_).last<EchoCanceller::kBlock>());
  float peak = 0;
  for (const float sample : frame_) peak = std::max(peak, std::abs(sample));
  if (hasSpeech && peak > kQuietestSpeech) hangover_ = kHangoverFrames;
  state_ = {.isSpeaking = hangover_ > 0, .amplitude = std::min(peak, 1.f)};
  if (hangover_ == 0) return;
  --hangover_;
  if (!isSending_) return encoder_.Reset();

  VoicePacket packet = encoder_.Encode(frame_);
  packet.endsTalkSpurt = hangover_ == 0;
  const std::lock_guard lock(sending_);
  if (packets_.size() == kMostWaitingPackets) packets_.erase(packets_.begin());
  // Asked again under the lock, since SetSending may have cleared the queue during encoding.
  if (isSending_) packets_.push_back(std::move(packet));
}

void VoiceCapture::SetSending(bool isSending) {
  const std::lock_guard lock(sending_);
  isSending_ = isSending;
  if (!isSending) packets_.clear();
}

std::vector<VoicePacket> VoiceCapture::TakePackets() {
  const std::lock_guard lock(sending_);
  // Numbered on taking, so packets dropped from a full queue leave no gap.
  for (VoicePacket& packet : packets_) packet.sequence = sequence_++;
  return std::exchange(packets_, {});
}

}  // namespace engine
