/*
 * Queues interleaved stereo samples and resamples them by linear interpolation as they are read.
 * Each method locks the mutex, so that maker and reader may be on different threads. Read drops
 * the whole samples it has passed and keeps the fraction in position_, so that blocks join
 * smoothly.
 */
#include "engine/sound/SoundStream.h"

#include "engine/sound/Sound.h"

namespace engine {

void SoundStream::Write(std::span<const float> stereo) {
  std::lock_guard lock(mutex_);
  queue_.insert(queue_.end(), stereo.begin(), stereo.end());
}

void SoundStream::Read(std::span<float> stereo) {
  std::fill(stereo.begin(), stereo.end(), 0.f);
  std::lock_guard lock(mutex_);
  const size_t length = queue_.size() / 2;
  // At speed 1.5 the positions are 0, 1.5, 3; the second is half of sample 1 and half of sample 2.
  for (size_t i = 0; i < stereo.size() / 2 && position_ < static_cast<double>(length); ++i, position_ += speed_) {
    // The last sample has no follower and is blended with itself.
    const auto before = static_cast<size_t>(position_), after = std::min(before + 1, length - 1);
    const auto part = static_cast<float>(position_ - static_cast<double>(before));
    for (size_t ear = 0; ear < 2; ++ear)
      stereo[i * 2 + ear] = std::lerp(queue_[before * 2 + ear], queue_[after * 2 + ear], part);
  }
  // A high speed can step past the end; the excess stays in position_ and is skipped in what is
  // written next.
  const size_t used = std::min(static_cast<size_t>(position_), length);
  queue_.erase(queue_.begin(), queue_.begin() + static_cast<ptrdiff_t>(used * 2));
  position_ -= static_cast<double>(used);
  played_ += used;
}

void SoundStream::Clear() {
  std::lock_guard lock(mutex_);
  queue_.clear();
  position_ = 0;
  played_ = 0;
}

void SoundStream::SetSpeed(float speed) {
  assert(speed >= 0);
  std::lock_guard lock(mutex_);
  speed_ = speed;
}

double SoundStream::SecondsQueued() const {
  std::lock_guard lock(mutex_);
  return static_cast<double>(queue_.size() / 2) / Sound::kRate;
}

double SoundStream::SecondsPlayed() const {
  std::lock_guard lock(mutex_);
  return static_cast<double>(played_) / Sound::kRate;
}

}  // namespace engine
