#include "engine/voice/JitterBuffer.h"

#include <opus/opus.h>

namespace engine {
namespace {

// All in frames of 20 ms.
constexpr int kWindow = 100;  // how far from the next one a packet's number may be
constexpr int kMostStrays = 3;
constexpr int kMostBridged = 5;
constexpr int kMostTargetDepth = 10;
constexpr int kMostDepth = 25;
constexpr int kFramesBetweenSkips = 10;
constexpr int kFramesToTrust = 250;

}  // namespace

JitterBuffer::JitterBuffer() : opus_(opus_decoder_create(Sound::kRate, 1, nullptr), opus_decoder_destroy) {
  if (!opus_) throw std::bad_alloc();
}

void JitterBuffer::Add(VoicePacket packet) {
  int ahead = static_cast<int16_t>(packet.sequence - static_cast<uint16_t>(next_));
  if (ahead < -kWindow || ahead > kWindow + std::ssize(packets_)) {
    // A single number out of range is an error; several in a row mean that the stream has jumped.
    if ((isPlaying_ || !packets_.empty()) && ++strays_ < kMostStrays) return;
    packets_.clear();
    isPlaying_ = hasPlayed_ = false;
    next_ += std::exchange(ahead, 0);
  }
  strays_ = 0;
  if (ahead >= 0 || !hasPlayed_) packets_.try_emplace(next_ + ahead, std::move(packet));
}

void JitterBuffer::MixInto(std::span<float> mono) {
  for (size_t i = 0; i < mono.size(); ++i) {
    if (position_ == frame_.size()) {
      if (!isPlaying_ && !StartWhenFilled(mono.size() - i)) return;
      MakeFrame();
      position_ = 0;
    }
    mono[i] += frame_[position_++];
  }
}

bool JitterBuffer::StartWhenFilled(size_t samples) {
  if (packets_.empty()) return false;
  samplesWaited_ += samples;
  if (std::ssize(packets_) < targetDepth_ && samplesWaited_ < targetDepth_ * frame_.size()) return false;
  samplesWaited_ = 0;
  bridged_ = loss_ = 0;
  next_ = packets_.begin()->first;
  return isPlaying_ = hasPlayed_ = true;
}

void JitterBuffer::MakeFrame() {
  if (packets_.empty()) return BridgeUnderrun();
  // Frames made up while the buffer was empty count as replacements for packets that are lost. For late packets they
  // have added delay.
  for (; bridged_ > 0 && !packets_.contains(next_); --bridged_, ++next_) longestLoss_ = std::max(longestLoss_, ++loss_);
  if (std::exchange(bridged_, 0) > 0) {
    targetDepth_ = std::min(targetDepth_ + 1, kMostTargetDepth);
    framesInTime_ = 0;
  } else if (++framesInTime_ % kFramesToTrust == 0) {
    targetDepth_ = std::max(targetDepth_ - 1, kLeastDepth);
  }
  if (std::ssize(packets_) > kMostDepth) {  // after a stall, the conversation matters more than the backlog
    packets_.erase(packets_.begin(), std::prev(packets_.end(), targetDepth_));
    next_ = packets_.begin()->first;
  }
  DecodeNext();
  if (isPlaying_ && IsTooDeep()) SkipFrame();
}

void JitterBuffer::DecodeNext() {
  if (const auto packet = packets_.extract(next_++)) {
    Decode(&packet.mapped(), false);
    isPlaying_ = !packet.mapped().endsTalkSpurt;
    loss_ = 0;
  } else if (const auto successor = packets_.find(next_); successor != packets_.end()) {
    Decode(&successor->second, true);
  } else {
    Decode(nullptr, false);
    longestLoss_ = std::max(longestLoss_, ++loss_);
  }
}

void JitterBuffer::BridgeUnderrun() {
  Decode(nullptr, false);
  if (++bridged_ == kMostBridged) isPlaying_ = false;
}

// Without a packet the decoder continues the sound so far (loss concealment).
void JitterBuffer::Decode(const VoicePacket* packet, bool previousFrame) {
  const int size = packet ? static_cast<int>(packet->opus.size()) : 0;
  const int count = opus_decode_float(opus_.get(), packet ? packet->opus.data() : nullptr, size, frame_.data(),
                                      VoicePacket::kSamples, previousFrame);
  if (count == VoicePacket::kSamples) return;
  packet ? Decode(nullptr, false) : frame_.fill(0);
}

bool JitterBuffer::IsTooDeep() {
  framesTooDeep_ = std::ssize(packets_) >= targetDepth_ ? framesTooDeep_ + 1 : 0;
  return framesTooDeep_ >= kFramesBetweenSkips;
}

// Cross-fades the frame just decoded into the next one, so two take the time of one.
void JitterBuffer::SkipFrame() {
  framesTooDeep_ = 0;
  const Frame first = frame_;
  DecodeNext();
  for (size_t i = 0; i < frame_.size(); ++i)
    frame_[i] = std::lerp(first[i], frame_[i], static_cast<float>(i) / VoicePacket::kSamples);
}

}  // namespace engine
