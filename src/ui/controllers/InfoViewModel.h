#pragma once

#include <string>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class UiText;
}

namespace brindlow {

// A label that slides in with a message, and out again after a while.
// In no scene yet.
class InfoViewModel : public engine::Component {
  RECORD(InfoViewModel);

 public:
  static inline engine::Ref<InfoViewModel> Instance;

  void ShowInfo(const std::string& message);
  void Hide();

 protected:
  void OnWake() override;
  void OnUpdate() override;

 private:
  enum class State { Closed, Opening, Showing, Closing };
  bool SlideTo(float pivot, float speed);

  engine::Ref<engine::UiText> infoText_;
  float showTime_ = 3;  // seconds
  State state_ = State::Closed;
  double hideTime_ = 0;
};

}  // namespace brindlow
