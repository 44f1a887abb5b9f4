#pragma once

#include <atomic>
#include <condition_variable>
#include <deque>
#include <filesystem>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <thread>

#include "engine/media/LiveSoundMix.h"
#include "engine/render/Image.h"

namespace engine {

// Writes pictures and sound into an MP4 file (H.264, MP3) on a thread of its own. Any thread; only the constructor
// and the destructor wait. A file that was not finished is removed.
class VideoEncoder {
 public:
  struct Settings {
    std::filesystem::path file;
    Int2 size{1920, 1080};  // even numbers
    int frameRate = 30;
    int bitRate = 8'000'000;
    bool hasSound = true;
  };
  // Gives a picture of the settings' size; called on the encoder's thread.
  using PictureSource = std::function<Image()>;

  explicit VideoEncoder(Settings settings);  // throws DataError: no encoder here, or the file can't be written
  ~VideoEncoder();

  // In rising order. Frames that are left out repeat the picture before.
  void AddPicture(int64_t frame, PictureSource picture);
  size_t PicturesWaiting() const;
  const std::shared_ptr<LiveSoundMix>& Sound() const { return sound_; }
  void Finish(int64_t frameCount);

  // None while it works; then why it failed, or an empty text when the file is complete.
  std::optional<std::string> Outcome() const;

 private:
  class Writer;
  struct Picture {
    int64_t frame;
    PictureSource source;
  };
  void Run(std::stop_token stop);
  void WriteAll(std::stop_token stop);

  const Settings settings_;
  const std::shared_ptr<LiveSoundMix> sound_ = std::make_shared<LiveSoundMix>();
  std::unique_ptr<Writer> writer_;
  mutable std::mutex mutex_;
  std::condition_variable_any wake_;
  std::deque<Picture> pictures_;
  std::optional<int64_t> frameCount_;
  std::optional<std::string> outcome_;
  std::jthread thread_;  // last: it ends first
};

}  // namespace engine
