/*
 * Samples the main camera at a reduced size and a limited rate, and hands each picture on through
 * FrameCaptured. CreateVideoFeedCapture must come first, since BeginRecording does nothing without
 * a size.
 */
#include "collaboration/sessions/presenterview/WebRTCVideoFeedManager.h"

#include "engine/core/Clock.h"
#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/render/Readback.h"
#include "engine/render/Renderer.h"
#include "engine/render/Screen.h"

namespace brindlow {

using namespace engine;

COMPONENT(WebRTCVideoFeedManager)

void WebRTCVideoFeedManager::CreateVideoFeedCapture(int frameRate) {
  constexpr int kReduction = 4;
  if (GetState()) return;
  frameRate_ = std::max(frameRate, 1);
  // A 1920x1080 screen gives 480x270. The minimum of 1 keeps GetState() true on a tiny screen. The
  // size then stays, even if the screen changes.
  size_ = glm::max(Screen::Size / kReduction, Int2(1));
}

void WebRTCVideoFeedManager::DestroyVideoFeedCapture() {
  EndRecording();
  size_ = Int2(0);
}

void WebRTCVideoFeedManager::BeginRecording() {
  if (GetState() && !std::exchange(isWorking_, true)) capture_ = StartRoutine(Capture());
}

void WebRTCVideoFeedManager::EndRecording() {
  isWorking_ = false;
  capture_.Stop();
}

// Reads back one picture at a time, and never blocks a frame.
Routine WebRTCVideoFeedManager::Capture() {
  const float interval = 1.f / static_cast<float>(frameRate_);
  std::shared_ptr<Readback> picture;
  for (float sinceSample = 0;; sinceSample += Clock::Step()) {
    co_await EndOfFrame();
    // The move empties picture, so the next request can go out in this same pass. Conversion to an
    // image is left to whoever calls the function.
    if (picture && picture->IsReady()) FrameCaptured([ready = std::move(picture)] { return ready->ToImage(); });
    if (!picture && sinceSample >= interval && Camera::Main() && Renderer::Get()) {
      // Keeps the remainder to hold the average rate: with an interval of 0.1, a sample at 0.12
      // carries 0.02 over. Intervals missed during a slow readback are skipped.
      sinceSample = std::fmod(sinceSample, interval);
      picture = Renderer::Get()->RequestPicture(*Camera::Main(), size_);
    }
    co_await NextFrame();
  }
}

}  // namespace brindlow
