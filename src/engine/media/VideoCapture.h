#pragma once

#include <deque>
#include <filesystem>
#include <memory>
#include <optional>
#include <string>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/data/Record.h"
#include "engine/render/Camera.h"

namespace engine {

class Readback;

enum class CaptureStatus : uint8_t {
  Ready,
  Pending,  // the encoder and the microphone are being opened
  Started,
  Stopped,  // the file is being finished
};
ENUM_NAMES(CaptureStatus, Ready, Pending, Started, Stopped)

// Records what a camera sees into an MP4 file, in real time. The camera may be switched off. Reading pictures back and
// encoding stay off the frame; when they can't keep up, pictures are repeated. Switching it off abandons a recording.
class VideoCapture : public Component {
  RECORD(VideoCapture);

 public:
  static inline std::optional<Int2> FrameSizeOverride;  // for scripts on machines without a graphics card

  Event<> OnComplete;          // the file is whole
  Event<std::string> OnError;  // of a recording that had started, such as a full disk; it has ended without a file

  void SetCaptureCamera(Camera* camera) { camera_ = camera; }
  void SetCaptureAudio(bool on) { captureAudio_ = on; }            // off: the file has no sound at all
  void SetCaptureMicrophone(bool on) { captureMicrophone_ = on; }  // beside the program's own sound
  Int2 FrameSize() const {
    return glm::max(FrameSizeOverride.value_or(Int2(frameWidth_, frameHeight_)) / 2 * 2, Int2(16));
  }
  void SetFrameSize(Int2 size) { frameWidth_ = size.x, frameHeight_ = size.y; }

  CaptureStatus Status() const { return status_; }
  // Makes the file's folder if need be. False, with the reason in the log, when it could not start.
  Task<bool> StartCapture(std::filesystem::path file);
  bool StopCapture();  // false when it is not recording
  void CancelCapture();
  int64_t PicturesTaken() const { return picturesTaken_; }  // of the latest recording, without those repeated
  const std::filesystem::path& LastVideoFile() const { return lastVideoFile_; }  // empty until OnComplete

 protected:
  void OnDisable() override { CancelCapture(); }

 private:
  struct Recording;
  struct Shot {
    int64_t frame;
    std::shared_ptr<Readback> picture;
  };
  Routine Record();
  void TakeShot();
  void HandOverShots();
  int64_t FrameNow() const;

  Ref<Camera> camera_;
  int frameWidth_ = 1920;
  int frameHeight_ = 1080;
  int frameRate_ = 30;
  int bitRate_ = 8'000'000;
  bool captureAudio_ = true;
  bool captureMicrophone_ = false;

  CaptureStatus status_ = CaptureStatus::Ready;
  int attempt_ = 0;  // tells a start that was cancelled meanwhile
  std::shared_ptr<Recording> recording_;
  RoutineHandle routine_;
  std::deque<Shot> shots_;  // on their way from the graphics card
  int64_t nextFrame_ = 0;
  int64_t picturesTaken_ = 0;
  std::filesystem::path lastVideoFile_;
};

}  // namespace engine
