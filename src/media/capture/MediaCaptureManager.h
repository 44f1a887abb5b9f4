#pragma once

#include <memory>

#include "engine/core/Component.h"
#include "engine/data/Record.h"
#include "engine/scene/Template.h"
#include "media/capture/AudioCaptureManager.h"
#include "media/capture/ImageCaptureManager.h"
#include "media/capture/VideoCaptureManager.h"

namespace brindlow {

// Where pictures, sound and video are captured; features find it as ApplicationManager::MediaCaptureManager. Each
// request starts a capture manager of its own and returns it: subscribe to its event, the result comes frames later.
class MediaCaptureManager : public engine::Component {
  RECORD(MediaCaptureManager);

 public:
  static inline engine::Ref<MediaCaptureManager> Instance;

  // Times in seconds. Without a camera it is the user's view.
  VideoCaptureManager* RecordVideo(double maximumTime, double timeoutTime, bool captureAudio,
                                   engine::Camera* camera = nullptr);
  AudioCaptureManager* RecordAudio(int maximumSeconds);
  ImageCaptureManager* RecordImage(int resolutionMultiplier, engine::Camera* camera = nullptr);
  ImageCaptureManager* Record360Image();
  void ClearCurrentMediaCaptureManagers();  // they report nothing more

  int NumberOfActiveVideoRecorders() const { return numberOfActiveVideoRecorders_; }
  void IncrementNumberOfActiveVideoRecorders() { ++numberOfActiveVideoRecorders_; }
  void DecrementNumberOfActiveVideoRecorders() { --numberOfActiveVideoRecorders_; }

 protected:
  void OnStart() override;

 private:
  std::shared_ptr<engine::Template> videoCaptureTemplate_;
  std::shared_ptr<engine::Template> audioCaptureTemplate_;
  std::shared_ptr<engine::Template> imageCaptureTemplate_;
  int numberOfActiveVideoRecorders_ = 0;
};

}  // namespace brindlow
