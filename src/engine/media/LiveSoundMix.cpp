/*
 * Mixes live sources into one stereo stream on a shared clock counted in frames. Add lets the
 * source's cursor place each block, then sums it into the buffer; Take cuts finished frames off
 * the front. The buffer's first frame is always number taken_, and one mutex guards it all.
 */
#include "engine/media/LiveSoundMix.h"

#include "engine/sound/Sound.h"

namespace engine {
namespace {

constexpr int64_t kTolerance = Sound::kRate * 12 / 1000;
constexpr int64_t kWindow = Sound::kRate / 8;  // longer than the bursts in which sound servers deliver
constexpr int64_t kLongestJitter = Sound::kRate * 4 / 10;

}  // namespace

// Jitter makes some blocks late, drift all of them: the least lateness within a window is the drift.
int64_t LiveSoundMix::Cursor::Place(int64_t count, int64_t now) {
  // Blocks follow one another without gaps; the first is taken to end now.
  int64_t start = end.value_or(now - count);
  const int64_t lateness = now - (start + count);
  leastLateness = std::min(leastLateness, lateness);
  const bool isFarOff = std::abs(lateness) > kLongestJitter;
  if (isFarOff || now - windowStart >= kWindow) {
    // A block more than 0.4 s off is moved at once. Otherwise, if even the most punctual block of
    // a window came 20 ms late, that exceeds the 12 ms tolerance and this one starts 20 ms later.
    const int64_t drift = isFarOff ? lateness : leastLateness;
    if (std::abs(drift) > kTolerance) start += drift;
    windowStart = now;
    leastLateness = std::numeric_limits<int64_t>::max();
  }
  return start;
}

void LiveSoundMix::Add(Source source, std::span<const float> samples, double seconds) {
  const int channels = source == Source::Microphone ? 1 : 2;
  const auto count = static_cast<int64_t>(samples.size()) / channels;
  std::lock_guard lock(mutex_);
  Cursor& cursor = cursors_[static_cast<size_t>(source)];
  const int64_t start = cursor.Place(count, std::llround(seconds * Sound::kRate));
  // Skips frames already taken, and those this source has written, which a shift backwards would
  // otherwise add twice.
  const int64_t first = std::max({start, taken_, cursor.written});
  cursor.end = start + count;
  cursor.written = std::max(cursor.written, start + count);
  for (int64_t at = first; at < start + count; ++at) {
    const auto index = static_cast<size_t>(at - taken_) * 2;
    if (stereo_.size() < index + 2) stereo_.resize(index + 2);
    // With one channel, ear % channels is 0 for both ears.
    for (int ear = 0; ear < 2; ++ear) stereo_[index + ear] += samples[(at - start) * channels + ear % channels];
  }
}

std::vector<float> LiveSoundMix::Take(double seconds) {
  std::lock_guard lock(mutex_);
  const int64_t count = std::max<int64_t>(std::llround(seconds * Sound::kRate) - taken_, 0);
  std::vector<float> samples(count * 2);
  const auto end = stereo_.begin() + static_cast<ptrdiff_t>(std::min(stereo_.size(), samples.size()));
  // Clamped only here, once all sources are summed; frames nobody wrote stay silent.
  std::transform(stereo_.begin(), end, samples.begin(), [](float sample) { return std::clamp(sample, -1.f, 1.f); });
  stereo_.erase(stereo_.begin(), end);
  taken_ += count;
  return samples;
}

}  // namespace engine
