/*
 * Takes one picture, flat or panoramic, and destroys its own object afterwards. Either request
 * starts a routine that waits for the end of the frame, captures from a camera and passes the
 * image to Report. Without a camera the image stays empty; the object is then still destroyed, but
 * no event is raised.
 */
#include "media/capture/ImageCaptureManager.h"

#include "engine/core/Tasks.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/render/Renderer.h"
#include "input/pointer/GazeManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(ImageCaptureManager, FIELD(screenshotWidth_), FIELD(screenshotHeight_), FIELD(panoramaWidth_))

namespace {

constexpr int kLargestMultiplier = 4;

Camera* HeadCamera() {
  const GazeManager* gaze = GazeManager::Instance;
  return gaze && gaze->PlayerCamera() ? gaze->PlayerCamera() : Camera::Main();
}

}  // namespace

void ImageCaptureManager::RecordScreenshot(int resolutionMultiplier, Camera* camera) {
  // The multiplier is held between 1 and 4 and applies to both sides: 2 gives four times the
  // pixels, and 10 counts as 4.
  const Int2 size = Int2(screenshotWidth_, screenshotHeight_) * std::clamp(resolutionMultiplier, 1, kLargestMultiplier);
  StartRoutine(TakeScreenshot(size, camera ? camera : HeadCamera()));
}

void ImageCaptureManager::Record360Screenshot() {
  StartRoutine(Take360Screenshot());
}

Routine ImageCaptureManager::TakeScreenshot(Int2 size, Ref<Camera> camera) {
  if (Renderer* renderer = Renderer::Get()) co_await renderer->ReserveReadbacks(size, 1);
  co_await EndOfFrame();
  Image image;
  // Checked after the waits rather than before, because the camera has to be there at the moment
  // of capture.
  if (camera) image = co_await camera->CapturePicture(size);
  Report(std::move(image));
}

Routine ImageCaptureManager::Take360Screenshot() {
  co_await EndOfFrame();
  Image image;
  // A full panorama spans 360 by 180 degrees, so a width of 4096 needs a height of 2048.
  const Int2 size(panoramaWidth_, panoramaWidth_ / 2);
  if (Camera* camera = HeadCamera()) image = co_await camera->CapturePanorama(size, kNoRotation);
  Report(std::move(image));
}

void ImageCaptureManager::Report(Image image) {
  Owner().World().Destroy(&Owner());
  if (!image.IsEmpty()) OnImageRecorded(std::make_shared<const Image>(std::move(image)));
}

}  // namespace brindlow
