/*
 * Keeps a player's state and enables its buttons to match. The derived classes drive the media
 * itself and call these methods beside their own work.
 */
#include "media/playback/MediaControllerViewModel.h"

#include "engine/data/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"

using namespace engine;

namespace brindlow {

COMPONENT(MediaControllerViewModel, FIELD(playButton_), FIELD(pauseButton_), FIELD(stopButton_),
          FIELD(positionSlider_).Required())

namespace {

void Allow(Button* button, bool isAllowed) {
  if (button) button->SetInteractable(isAllowed);
}

}  // namespace

void MediaControllerViewModel::Show() {
  // Named with its class so that an override of Stop isn't run: only the state and the buttons are
  // reset.
  MediaControllerViewModel::Stop();
  SetSlider(0);
  Owner().SetActive(true);
}

void MediaControllerViewModel::Close() {
  Owner().SetActive(false);
}

void MediaControllerViewModel::Play() {
  state_ = MediaState::Playing;
  Allow(playButton_, false);
  Allow(pauseButton_, true);
  Allow(stopButton_, true);
}

// The stop button is left as it was: usable after Play, still disabled if the player was paused
// while stopped.
void MediaControllerViewModel::Pause() {
  state_ = MediaState::Paused;
  Allow(playButton_, true);
  Allow(pauseButton_, false);
}

void MediaControllerViewModel::Stop() {
  state_ = MediaState::Stopped;
  Allow(playButton_, true);
  Allow(pauseButton_, false);
  Allow(stopButton_, false);
}

void MediaControllerViewModel::SetSlider(float value) {
  if (positionSlider_) positionSlider_->SetValue(value);
}

}  // namespace brindlow
