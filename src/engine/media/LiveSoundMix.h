#pragma once

#include <array>
#include <cstdint>
#include <deque>
#include <limits>
#include <mutex>
#include <optional>
#include <span>
#include <vector>

namespace engine {

// Mixes live sound from devices with separate clocks into one recording. While a source only jitters, its blocks are
// joined without gaps; when it drifts or pauses, it is realigned with the recording's clock. Any thread.
class LiveSoundMix {
 public:
  enum class Source { Microphone, Program };  // one channel; two
  // Sound this many seconds old is complete, and may be taken.
  static constexpr double kDelay = 0.5;

  // A block at Sound::kRate whose last sample arrived at `seconds`.
  void Add(Source source, std::span<const float> samples, double seconds);
  // Stereo, from the end of the last call up to `seconds`; silent where nothing came.
  std::vector<float> Take(double seconds);

 private:
  // All in samples of one channel.
  struct Cursor {
    int64_t Place(int64_t count, int64_t now);
    std::optional<int64_t> end;  // of the last block
    int64_t written = 0;         // a source that is realigned backwards adds nothing before this
    int64_t windowStart = 0;
    int64_t leastLateness = std::numeric_limits<int64_t>::max();  // within the window
  };

  std::mutex mutex_;
  std::array<Cursor, 2> cursors_;
  std::deque<float> stereo_;
  int64_t taken_ = 0;
};

}  // namespace engine
