/*
 * Shows the name, progress and quick button of one controller, and follows its player through
 * events. OnInstantiate links the two and has to come before other use. A press only sends a
 * command; the picture on the button changes when the player announces its new mode.
 */
#include "experiences/animation/panels/AnimationPreviewRow.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "experiences/animation/AnimationManager.h"
#include "ui/messages/ErrorPanelViewModel.h"
#include "ui/messages/ProgressPanelViewModel.h"

namespace brindlow {

COMPONENT(AnimationPreviewRow, FIELD(content_).Required(), FIELD(playPauseButtonContainer_).Required(),
          FIELD(animationNameText_).Required(), FIELD(playPauseButtonImage_).Required(), FIELD(playSprite_).Required(),
          FIELD(pauseSprite_).Required(), FIELD(progressBar_).Required(), FIELD(blockingProgressPanel_).Required(),
          FIELD(blockingErrorPanel_).Required(), METHOD(OnRowButtonPressed), METHOD(OnQuickPlayPauseButtonPressed))

void AnimationPreviewRow::OnInstantiate(AnimationController& controller, IAnimationUI& panel) {
  controller_ = &controller;
  panel_ = &panel;
  AnimationViewModel& player = controller.AnimationVM();
  AnimationManager::Instance->InControlStatusChanged.Add(this, [this](bool) { UpdateQuickButton(); });
  player.AnimationPlaybackModeChanged.Add(this, [this](AnimationPlaybackMode) { UpdateQuickButton(); });
  player.AnimationFrameChanged.Add(this, &AnimationPreviewRow::UpdateProgress);
  // A new frameset can change the last frame while the frame number stays: 10 of 20 is a half, 10
  // of 40 a quarter.
  player.AnimationFramesetChanged.Add(this, [this](int) { UpdateProgress(); });
  player.AnimationPlaybackReadyStateChanged.Add(this, [this](bool) { UpdateReadiness(); });
  // The events tell only of changes, so the present state is drawn once here.
  UpdateQuickButton();
  UpdateProgress();
  if (player.PlaybackReady()) UpdateReadiness();
}

AnimationController* AnimationPreviewRow::Controller() const {
  return controller_;
}

ProgressPanelViewModel* AnimationPreviewRow::ProgressPanelVM() const {
  return blockingProgressPanel_;
}

ErrorPanelViewModel* AnimationPreviewRow::ErrorPanelVM() const {
  return blockingErrorPanel_;
}

void AnimationPreviewRow::OnRowButtonPressed() {
  if (panel_ && controller_) panel_->AnimationRowSelected(*controller_);
}

void AnimationPreviewRow::OnQuickPlayPauseButtonPressed() {
  if (!controller_) return;
  AnimationViewModel& player = controller_->AnimationVM();
  // The button is hidden without control, so a press that arrives then is logged and ignored.
  if (!AnimationManager::Instance->IsInControl())
    engine::Log::Error("SOMEHOW PRESSED QUICK BUTTON WHEN NOT IN CONTROL");
  else if (player.IsPlaying())
    player.Pause();
  else
    player.Play();
}

void AnimationPreviewRow::UpdateQuickButton() {
  // The manager's event can come after the controller is gone. The two updates below need no such
  // test, as the player itself raises their events.
  if (!controller_) return;
  playPauseButtonContainer_->SetActive(AnimationManager::Instance->IsInControl());
  playPauseButtonImage_->SetSprite(controller_->AnimationVM().IsPlaying() ? pauseSprite_ : playSprite_);
}

void AnimationPreviewRow::UpdateProgress() {
  const AnimationViewModel& player = controller_->AnimationVM();
  const auto last = static_cast<float>(player.FrameCount());
  // An animation with a single frame has 0 as its last index, so the bar stays empty instead of
  // dividing by zero. Frame 12 of 48 gives 0.25.
  progressBar_->SetValueQuietly(last < 1 ? 0 : static_cast<float>(player.CurrentFrame()) / last);
}

void AnimationPreviewRow::UpdateReadiness() {
  const bool isReady = controller_->AnimationVM().PlaybackReady();
  blockingProgressPanel_->Owner().SetActive(!isReady);
  content_->SetActive(isReady);
  if (isReady) animationNameText_->SetText(controller_->ModelDisplayName());
}

}  // namespace brindlow
