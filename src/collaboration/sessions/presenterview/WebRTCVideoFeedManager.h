#pragma once

#include <functional>
#include <memory>

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/render/Image.h"

namespace engine {
class Readback;
}

namespace brindlow {

// The presenter's virtual camera: draws the main camera's view a second time, at a quarter of its width and height.
class WebRTCVideoFeedManager : public engine::Component {
  RECORD(WebRTCVideoFeedManager);

 public:
  // The function gives the frame's pixels, on any thread.
  engine::Callback<std::function<engine::Image()>> FrameCaptured;

  void CreateVideoFeedCapture(int frameRate);
  void BeginRecording();
  void EndRecording();

  bool GetState() const { return size_.x > 0; }  // set up
  int GetCameraWidth() const { return size_.x; }
  int GetCameraHeight() const { return size_.y; }

  // No caller yet.
  void DestroyVideoFeedCapture();

 private:
  engine::Routine Capture();

  engine::Int2 size_{0};
  int frameRate_ = 30;
  bool isWorking_ = false;
  engine::RoutineHandle capture_;
};

}  // namespace brindlow
