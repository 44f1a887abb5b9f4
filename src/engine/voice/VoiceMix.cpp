/*
 * Mixes the speakers' voices into one stereo stream. Add queues packets under the lock; Read moves
 * them into a buffer for each speaker, sums these in mono and copies the result to both channels.
 * Only Read touches speakers_ and mono_, so they need no lock.
 */
#include "engine/voice/VoiceMix.h"

namespace engine {
namespace {

constexpr size_t kMostWaitingPackets = 4096;
constexpr size_t kSamplesToForget = 30 * Sound::kRate;

}  // namespace

void VoiceMix::Add(ClientId speaker, VoicePacket packet) {
  const std::lock_guard lock(inboxMutex_);
  // Drops new packets once the inbox is full, which bounds its memory while nobody reads the
  // stream.
  if (inbox_.size() < kMostWaitingPackets) inbox_.emplace_back(speaker, std::move(packet));
}

void VoiceMix::Read(std::span<float> stereo) {
  std::unique_lock lock(inboxMutex_);
  // Takes the whole inbox in one swap, so that Add never waits for the mixing.
  auto arrived = std::exchange(inbox_, {});
  lock.unlock();
  for (auto& [id, packet] : arrived) {
    Speaker& speaker = speakers_[id];
    speaker.buffer.Add(std::move(packet));
    speaker.samplesSincePacket = 0;
  }

  mono_.assign(stereo.size() / 2, 0);
  for (auto& [id, speaker] : speakers_) {
    speaker.buffer.MixInto(mono_);
    speaker.samplesSincePacket += mono_.size();
    longestLoss_ = std::max(longestLoss_.load(), speaker.buffer.LongestLoss());
  }
  // After 30 seconds without a packet a speaker's buffer goes; the next packet starts a new one.
  std::erase_if(speakers_, [](const auto& entry) { return entry.second.samplesSincePacket > kSamplesToForget; });
  for (size_t i = 0; i < mono_.size(); ++i) stereo[i * 2] = stereo[i * 2 + 1] = mono_[i];
}

}  // namespace engine
