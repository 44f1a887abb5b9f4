#pragma once

#include <memory>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/data/Record.h"
#include "engine/render/Camera.h"

namespace brindlow {

// One picture, taken at the end of this frame and reported some frames later. It then destroys its own object; without
// a camera it does so and reports nothing.
class ImageCaptureManager : public engine::Component {
  RECORD(ImageCaptureManager);

 public:
  using Picture = std::shared_ptr<const engine::Image>;  // may be handed to workers
  engine::Event<Picture> OnImageRecorded;

  // Without a camera it takes the user's view.
  void RecordScreenshot(int resolutionMultiplier, engine::Camera* camera);
  // Equirectangular, from the head's place; level, with the world's forward direction in its middle.
  void Record360Screenshot();

 private:
  engine::Routine TakeScreenshot(engine::Int2 size, engine::Ref<engine::Camera> camera);
  engine::Routine Take360Screenshot();
  void Report(engine::Image image);

  int screenshotWidth_ = 1920;  // at multiplier 1
  int screenshotHeight_ = 1080;
  int panoramaWidth_ = 4096;  // twice its height
};

}  // namespace brindlow
