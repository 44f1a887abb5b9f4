#pragma once

#include <condition_variable>
#include <deque>
#include <filesystem>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <thread>

#include "engine/media/VideoInfo.h"
#include "engine/render/VideoFrame.h"
#include "engine/sound/SoundStream.h"

namespace engine {

// Decodes a file on a thread of its own, a little ahead of what its player takes. It keeps no time: the player does.
// No call waits for that thread, but the destructor.
class VideoDecoder {
 public:
  struct Status {
    std::optional<VideoInfo> info;  // once the file is open
    std::string fault;              // decoding has ended with this
    bool isSeeking = true;          // the frame and sound of the last seek are not there yet
    bool hasFrames = false;         // that have not been taken
    double decodedUpTo = 0;         // the end of the latest frame, in seconds
    bool picturesEnded = false;     // the last one has been decoded
    bool soundEnded = false;        // likewise; also when there is none
  };

  explicit VideoDecoder(std::filesystem::path file);

  Status GetStatus() const;
  // Begins at the time of the last seek.
  const std::shared_ptr<SoundStream>& Sound() const { return sound_; }
  // Of many seeks in a row, the one under way is finished and the latest follows: scrubbing shows pictures.
  void Seek(double seconds);
  // The frame that has become due, if any. With `skipsLate` the latest of several.
  std::optional<VideoFrame> TakeFrame(double seconds, bool skipsLate);

 private:
  class Session;

  const std::shared_ptr<SoundStream> sound_ = std::make_shared<SoundStream>();
  mutable std::mutex mutex_;
  std::condition_variable wake_;
  Status status_;
  std::optional<double> wantedSeek_;
  std::optional<VideoFrame> sought_;  // due at once
  std::deque<VideoFrame> frames_;
  double lateBefore_ = 0;  // frames before this time need not be kept
  std::jthread thread_;    // last: it ends first
};

}  // namespace engine
