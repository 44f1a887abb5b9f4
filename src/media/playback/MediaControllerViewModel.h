#pragma once

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"

namespace engine {
class Button;
class Slider;
}  // namespace engine

namespace brindlow {

// The buttons and the position bar of a player, and the state that decides which of them can be pressed.
class MediaControllerViewModel : public engine::Component {
  RECORD(MediaControllerViewModel);

 public:
  enum class MediaState { Stopped, Playing, Paused };
  MediaState State() const { return state_; }

  void Show();
  virtual void Close();
  virtual void Play();
  virtual void Pause();
  virtual void Stop();
  void SetSlider(float value);  // 0 to 1; doesn't change the playback position

 private:
  // A player leaves out the buttons that it has no use for.
  engine::Ref<engine::Button> playButton_;
  engine::Ref<engine::Button> pauseButton_;
  engine::Ref<engine::Button> stopButton_;
  engine::Ref<engine::Slider> positionSlider_;
  MediaState state_ = MediaState::Stopped;
};

}  // namespace brindlow
