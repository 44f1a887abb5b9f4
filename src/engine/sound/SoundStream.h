#pragma once

#include <deque>
#include <mutex>
#include <span>

namespace engine {

// Sound that is made while it plays, such as a video's: a queue of stereo samples at Sound::kRate between its maker
// and a SoundSource. Any thread.
class SoundStream {
 public:
  virtual ~SoundStream() = default;

  void Write(std::span<const float> stereo);
  virtual void Read(std::span<float> stereo);  // silence where the queue runs out
  void Clear();
  void SetSpeed(float speed);  // changes the pitch too

  double SecondsQueued() const;
  double SecondsPlayed() const;  // of what was written since the last Clear

 private:
  mutable std::mutex mutex_;
  std::deque<float> queue_;
  double position_ = 0;  // in the queue, in samples of one channel
  size_t played_ = 0;    // those that have left it
  float speed_ = 1;
};

}  // namespace engine
