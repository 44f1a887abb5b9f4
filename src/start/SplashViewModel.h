#pragma once

#include <functional>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"

namespace engine {
class CanvasGroup;
}

namespace brindlow {

// Fades a canvas group in and out again. All times are seconds of game time.
class SplashViewModel : public engine::Component {
  RECORD(SplashViewModel);

 public:
  // While it is not allowed, the splash stays fully visible.
  void SetFadeOut(bool canFadeOut) { canFadeOut_ = canFadeOut; }
  void SetOnCompleted(std::function<void()> onCompleted) { onCompleted_ = std::move(onCompleted); }

 protected:
  void OnStart() override;

 private:
  engine::Routine Play();

  engine::Ref<engine::CanvasGroup> canvasGroup_;
  float delayTime_ = 0.5f, inTime_ = 0.5f, pauseTime_ = 1, outTime_ = 1;
  bool canFadeOut_ = true;
  std::function<void()> onCompleted_;
};

}  // namespace brindlow
