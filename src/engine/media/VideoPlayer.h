#pragma once

#include <filesystem>
#include <memory>
#include <string>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/data/Record.h"
#include "engine/media/VideoInfo.h"
#include "engine/sound/SoundSource.h"

namespace engine {

class Texture;
class VideoDecoder;

// Plays a video file into a texture, with its sound through the SoundSource beside it. No call waits for the decoder.
// Switched off, it pauses and frees the decoder; it keeps its place, and must be prepared or played again.
class VideoPlayer : public Component {
  RECORD(VideoPlayer);

 public:
  using Requires = Companions<SoundSource>;

  Event<> PrepareCompleted;          // size and length are known, and a picture is in the target
  Event<> Ended;                     // it has played to its end, where it stays
  Event<std::string> ErrorReceived;  // the file is missing or damaged, or has no decoder here; it has stopped

  const std::filesystem::path& File() const { return file_; }
  void SetFile(std::filesystem::path file);  // stops

  // Made with Texture::Target. Without one the player makes its own, of the video's size, when it has prepared.
  const std::shared_ptr<Texture>& Target() const { return target_; }
  void SetTarget(std::shared_ptr<Texture> target);
  void ClearTarget();  // black, until the next picture

  void Prepare();
  bool IsPrepared() const { return isPrepared_; }
  const std::string& Error() const { return error_; }  // of the last attempt; empty without one
  // All 0 until the file has been prepared.
  Int2 Size() const { return info_.size; }
  double Length() const { return info_.length; }  // seconds
  double FrameRate() const { return info_.frameRate; }
  int64_t FrameCount() const { return info_.FrameCount(); }

  void Play();  // prepares if need be; at the end it begins anew
  void Pause();
  void Stop();  // back to the beginning, and no longer prepared
  bool IsPlaying() const { return isPrepared_ && plays_; }

  // Seeking is exact, and held within the video. Time and frame read as they were set at once; the picture follows.
  double Time() const { return time_; }
  void SetTime(double seconds);  // also before it has prepared
  int64_t Frame() const { return info_.FrameAt(time_); }
  void SetFrame(int64_t frame);  // once the frame rate is known
  void StepForward();            // pauses, and goes on by one frame
  bool IsSeeking() const { return isSeeking_; }

  float Speed() const { return speed_; }
  void SetSpeed(float speed);  // 0 to 10; the pitch follows
  float Volume() const { return volume_; }
  void SetVolume(float volume);  // 0 to 1
  bool IsMuted() const { return isMuted_; }
  void SetMuted(bool isMuted);
  // When decoding can't keep up: on, late frames are left out; off, time waits for them.
  void SetSkipOnDrop(bool skips) { skipOnDrop_ = skips; }

 protected:
  void OnUpdate() override;
  void OnDisable() override { Release(); }
  void OnDestroy() override { Release(); }

 private:
  void Release();
  void End();
  void Fail(const std::string& fault);
  void TakeInfo(const VideoInfo& info);
  void AdvanceTime(bool followsSound);
  void ShowDueFrame();
  void SetSoundPlaying(bool plays);
  void ApplySoundSettings();

  float speed_ = 1;
  float volume_ = 1;
  bool isMuted_ = false;
  bool soundInSpace_ = false;  // heard from the owner's place
  bool skipOnDrop_ = true;

  std::filesystem::path file_;
  std::shared_ptr<Texture> target_;
  bool ownsTarget_ = false;
  std::shared_ptr<VideoDecoder> decoder_;
  std::string error_;
  VideoInfo info_;
  bool isPrepared_ = false;
  bool isSeeking_ = false;
  bool plays_ = false;
  bool hasEnded_ = false;
  double time_ = 0;
  double soundStart_ = 0;  // the time at which the sound stream begins
};

}  // namespace engine
