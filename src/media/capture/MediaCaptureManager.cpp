/*
 * Starts each capture as a fresh child object made from a template, and hands its manager back so
 * the caller can subscribe before the result arrives. Because every capture is a child of this
 * object, clearing them means walking the children. One instance registers itself with the
 * application, and later ones remove themselves.
 */
#include "media/capture/MediaCaptureManager.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "shell/ApplicationManager.h"
#include "ui/keyboard/KeyboardViewModel.h"

using namespace engine;

namespace brindlow {

COMPONENT(MediaCaptureManager, FIELD(videoCaptureTemplate_).Required(), FIELD(audioCaptureTemplate_).Required(),
          FIELD(imageCaptureTemplate_).Required())

void MediaCaptureManager::OnStart() {
  // A second instance destroys its own object and returns before touching Instance, so the first
  // stays registered.
  if (Instance) return Owner().World().Destroy(&Owner());
  Instance = this;
  ApplicationManager::Instance().SetMediaCaptureManager(this);
}

VideoCaptureManager* MediaCaptureManager::RecordVideo(double maximumTime, double timeoutTime, bool captureAudio,
                                                      Camera* camera) {
  KeyboardViewModel::CloseForCapture();
  auto* capture = videoCaptureTemplate_->Make(&Owner())->Get<VideoCaptureManager>();
  capture->RecordVideo(maximumTime, timeoutTime, captureAudio, camera);
  return capture;
}

AudioCaptureManager* MediaCaptureManager::RecordAudio(int maximumSeconds) {
  // Unlike the video and picture requests, this one leaves the keyboard open.
  auto* capture = audioCaptureTemplate_->Make(&Owner())->Get<AudioCaptureManager>();
  capture->RecordAudio(maximumSeconds);
  return capture;
}

ImageCaptureManager* MediaCaptureManager::RecordImage(int resolutionMultiplier, Camera* camera) {
  KeyboardViewModel::CloseForCapture();
  auto* capture = imageCaptureTemplate_->Make(&Owner())->Get<ImageCaptureManager>();
  capture->RecordScreenshot(resolutionMultiplier, camera);
  return capture;
}

ImageCaptureManager* MediaCaptureManager::Record360Image() {
  KeyboardViewModel::CloseForCapture();
  auto* capture = imageCaptureTemplate_->Make(&Owner())->Get<ImageCaptureManager>();
  capture->Record360Screenshot();
  return capture;
}

void MediaCaptureManager::ClearCurrentMediaCaptureManagers() {
  // The children are copied into a vector first, because destroying one may change the list being
  // walked.
  for (SceneObject* capture : std::vector(Owner().Children().begin(), Owner().Children().end())) {
    capture->SetActive(false);  // stops its routines now
    Owner().World().Destroy(capture);
  }
}

}  // namespace brindlow
