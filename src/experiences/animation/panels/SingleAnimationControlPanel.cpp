/*
 * Binds one animated model's player to a row of transport controls. DisplayAnimation subscribes to
 * the player and to the manager, then draws everything once; from there on the events trigger the
 * redraws. A button press only sends a mode to the player, and the buttons change when the player
 * reports it, so commands from elsewhere show up in the same way. UnlinkCurrentAnimation undoes
 * the subscriptions and clears both pointers, and a null player_ means that nothing is displayed.
 */
#include "experiences/animation/panels/SingleAnimationControlPanel.h"

#include "engine/data/Fields.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiText.h"
#include "experiences/animation/AnimationManager.h"

namespace brindlow {

using Mode = AnimationPlaybackMode;

COMPONENT(SingleAnimationControlPanel, FIELD(canvasGroups_).Required(), FIELD(scrubbingBar_).Required(),
          FIELD(fastRewindButton_).Required(), FIELD(rewindButton_).Required(), FIELD(previousFrameButton_).Required(),
          FIELD(pauseButton_).Required(), FIELD(nextFrameButton_).Required(), FIELD(playButton_).Required(),
          FIELD(fastForwardButton_).Required(), FIELD(loopButton_).Required(), FIELD(currentFrameText_).Required(),
          FIELD(maxFrameText_).Required(), FIELD(framesetPickerDropdown_).Required(),
          FIELD(framesetPickerDropdownArrowGraphic_).Required(), METHOD(OnSkipToBeginningButtonPressed),
          METHOD(OnFastRewindButtonPressed), METHOD(OnRewindButtonPressed), METHOD(OnPreviousFrameButtonPressed),
          METHOD(OnPauseButtonPressed), METHOD(OnNextFrameButtonPressed), METHOD(OnPlayButtonPressed),
          METHOD(OnFastForwardButtonPressed), METHOD(OnSkipToEndButtonPressed), METHOD(OnLoopToggleValueChanged),
          METHOD(OnFramesetPickerDropdownValueChanged))

namespace {

// Without a manager nobody counts as in control, so the commands are dropped and the groups are
// disabled.
bool IsInControl() {
  return AnimationManager::Instance && AnimationManager::Instance->IsInControl();
}

}  // namespace

AnimationController* SingleAnimationControlPanel::CurrentAnimationExperience() const {
  return controller_;
}

// The manager must exist by now, whereas unlinking also copes with one that is already gone.
void SingleAnimationControlPanel::DisplayAnimation(AnimationController& controller) {
  // Drops the handlers on the previous player first; otherwise showing a second model, or the same
  // one again, would leave old subscriptions redrawing this panel.
  UnlinkCurrentAnimation();
  controller_ = &controller;
  player_ = &controller.AnimationVM();
  AnimationManager::Instance->InControlStatusChanged.Add(this, [this](bool) { Refresh(); });
  player_->AnimationFrameChanged.Add(this, &SingleAnimationControlPanel::UpdateProgressBar);
  player_->AnimationPlaybackModeChanged.Add(this, [this](Mode) { UpdateCurrentAction(); });
  player_->AnimationLoopEnabledChanged.Add(this, [this](bool) { UpdateCurrentAction(); });
  // A new frameset brings its own frame count and dropdown index, so everything is redrawn and not
  // just the slider.
  player_->AnimationFramesetChanged.Add(this, [this](int) { Refresh(); });
  Refresh();
}

void SingleAnimationControlPanel::UnlinkCurrentAnimation() {
  if (AnimationManager::Instance) AnimationManager::Instance->InControlStatusChanged.RemoveAll(this);
  controller_ = nullptr;
  // Taking the pointer out of the member makes a second call return at the test below, so
  // unlinking with nothing displayed does no harm.
  AnimationViewModel* player = std::exchange(player_, nullptr);
  if (!player) return;
  player->AnimationFrameChanged.RemoveAll(this);
  player->AnimationPlaybackModeChanged.RemoveAll(this);
  player->AnimationLoopEnabledChanged.RemoveAll(this);
  player->AnimationFramesetChanged.RemoveAll(this);
}

// Controls --------------------------------------------------------------------------------------------

void SingleAnimationControlPanel::Command(Mode mode) {
  // Ignored without a message when nothing is displayed or another user is in control.
  if (player_ && IsInControl()) player_->Command(mode);
}

void SingleAnimationControlPanel::OnLoopToggleValueChanged(bool isOn) {
  if (player_) player_->SetLoopEnabled(isOn);
}

void SingleAnimationControlPanel::OnFramesetPickerDropdownValueChanged(int index) {
  if (player_ && IsInControl()) player_->ChangeSelectedAnimationFrameset(index);
}

// Showing ---------------------------------------------------------------------------------------------

void SingleAnimationControlPanel::Refresh() {
  if (!player_) return;
  // Control is read afresh on each refresh, which is why the change of control status leads here.
  for (engine::CanvasGroup* group : canvasGroups_) group->SetInteractable(IsInControl());
  PrepareAnimationPicker();
  UpdateProgressBar();
  UpdateCurrentAction();
}

// Relies on Refresh having checked player_.
void SingleAnimationControlPanel::PrepareAnimationPicker() {
  const AnimationDefinition* definition = player_->AnimationDef();
  // Without a definition the list is empty, which also leaves hasChoice false below.
  framesetPickerDropdown_->SetOptions(definition ? definition->GetFramsetNames() : std::vector<std::string>());
  // Set quietly, and after the options that the index refers to, so that a redraw isn't taken for
  // the user's pick and sent back to the player.
  framesetPickerDropdown_->SetValueQuietly(player_->CurrentFramesetIndex());
  // One frameset leaves nothing to pick: the name stays visible but the dropdown is fixed. With
  // two or more it opens, though the arrow appears only for the user in control.
  const bool hasChoice = framesetPickerDropdown_->Options().size() > 1;
  framesetPickerDropdown_->SetInteractable(hasChoice);
  framesetPickerDropdownArrowGraphic_->SetActive(hasChoice && IsInControl());
}

// Disables the button of the mode that is already running. During Rewind, for example, rewind is
// disabled while play and fast forward stay enabled, so the user can switch directly. Pause goes
// by IsPlaying instead of the mode.
void SingleAnimationControlPanel::UpdateCurrentAction() {
  const Mode mode = player_->CurrentPlaybackMode();
  fastRewindButton_->SetInteractable(mode != Mode::FastRewind);
  rewindButton_->SetInteractable(mode != Mode::Rewind);
  previousFrameButton_->SetInteractable(mode != Mode::Previous);
  pauseButton_->SetInteractable(player_->IsPlaying());
  nextFrameButton_->SetInteractable(mode != Mode::Next);
  playButton_->SetInteractable(mode != Mode::Play);
  fastForwardButton_->SetInteractable(mode != Mode::FastForward);
  loopButton_->SetOnQuietly(player_->LoopEnabled());
}

void SingleAnimationControlPanel::UpdateProgressBar() {
  // The limits come before the value, so that frame 120 of a 200-frame set is not measured against
  // the range of an earlier 50-frame set.
  scrubbingBar_->SetLimits(0, static_cast<float>(player_->FrameCount()));
  scrubbingBar_->SetValueQuietly(static_cast<float>(player_->CurrentFrame()));
  currentFrameText_->SetText(std::to_string(player_->CurrentFrame()));
  maxFrameText_->SetText(std::to_string(player_->FrameCount()));
}

}  // namespace brindlow
