#pragma once

#include <vector>

#include "experiences/animation/AnimationViewModel.h"

namespace engine {
class CanvasGroup;
class Dropdown;
class Selectable;
class Slider;
class Toggle;
class UiText;
}  // namespace engine

namespace brindlow {

class AnimationController;

// The transport, loop toggle, frame counter and frameset picker of one animated model. They act only while this user
// is in control, and otherwise follow the presenter.
class SingleAnimationControlPanel : public engine::Component {
  RECORD(SingleAnimationControlPanel);

  void DisplayAnimation(AnimationController& controller);
  void UnlinkCurrentAnimation();
  AnimationController* CurrentAnimationExperience() const;

  void OnSkipToBeginningButtonPressed() { Command(AnimationPlaybackMode::Beginning); }
  void OnFastRewindButtonPressed() { Command(AnimationPlaybackMode::FastRewind); }
  void OnRewindButtonPressed() { Command(AnimationPlaybackMode::Rewind); }
  void OnPreviousFrameButtonPressed() { Command(AnimationPlaybackMode::Previous); }
  void OnPauseButtonPressed() { Command(AnimationPlaybackMode::Pause); }
  void OnNextFrameButtonPressed() { Command(AnimationPlaybackMode::Next); }
  void OnPlayButtonPressed() { Command(AnimationPlaybackMode::Play); }
  void OnFastForwardButtonPressed() { Command(AnimationPlaybackMode::FastForward); }
  void OnSkipToEndButtonPressed() { Command(AnimationPlaybackMode::End); }
  void OnLoopToggleValueChanged(bool isOn);
  void OnFramesetPickerDropdownValueChanged(int index);

 private:
  void Command(AnimationPlaybackMode mode);
  void Refresh();
  void PrepareAnimationPicker();
  void UpdateCurrentAction();
  void UpdateProgressBar();

  std::vector<engine::Ref<engine::CanvasGroup>> canvasGroups_;  // all that only the presenter may use
  engine::Ref<engine::Slider> scrubbingBar_;  // only displays the current frame
  engine::Ref<engine::Selectable> fastRewindButton_, rewindButton_, previousFrameButton_, pauseButton_,
      nextFrameButton_, playButton_, fastForwardButton_;
  engine::Ref<engine::Toggle> loopButton_;
  engine::Ref<engine::UiText> currentFrameText_, maxFrameText_;
  engine::Ref<engine::Dropdown> framesetPickerDropdown_;
  engine::Ref<engine::SceneObject> framesetPickerDropdownArrowGraphic_;

  engine::Ref<AnimationController> controller_;
  engine::Ref<AnimationViewModel> player_;
};

}  // namespace brindlow
