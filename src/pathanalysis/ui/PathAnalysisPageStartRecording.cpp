/*
 * Starts a path recording in one of three ways: at once, after a countdown, or after a component
 * is manipulated. The start buttons meet in PrepareManagerForRecording, which stores the chosen
 * way, tells the manager whether a video is wanted and asks the user first if so; StartInChosenWay
 * then carries out the stored choice. The page runs no timer of its own: the manager's ticks drive
 * the countdown display, and whether the countdown or the waiting cover shows is read back from
 * the manager. Initialise sets the slider and subscribes to the event that keeps the cover
 * current.
 */
#include "pathanalysis/ui/PathAnalysisPageStartRecording.h"

#include <cmath>

#include "engine/data/Fields.h"
#include "engine/data/Text.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "pathanalysis/analysis/ComponentManipulationAnalysisManager.h"
#include "pathanalysis/display/AlternativeVideoViewIndicator.h"
#include "pathanalysis/PathAnalysisManager.h"
#include "pathanalysis/recording/PathRecordingManager.h"
#include "pathanalysis/ui/PathAnalysisPageVideoOptions.h"
#include "pathanalysis/ui/PathAnalysisPanel.h"
#include "ui/feedback/ButtonBehaviour.h"
#include "ui/messages/QuestionDialogViewModel.h"
#include "ui/widgets/DiscreteIncrementSlider.h"

namespace brindlow {

COMPONENT(PathAnalysisPageStartRecording, FIELD(pollRateSlider_).Required(), FIELD(pollRateSliderValueText_).Required(),
          FIELD(recordVideoDuringAnalysisToggle_).Required(),
          FIELD(recordVideoDuringAnalysisToggleCanvasGroup_).Required(), FIELD(recordVideoConfirmationDialog_),
          FIELD(videoOptionsButton_).Required(), FIELD(cmaContentContainer_).Required(),
          FIELD(endRecordingOnCMACompletionToggle_).Required(), FIELD(countdownTimerContainer_).Required(),
          FIELD(countdownTitleText_).Required(), FIELD(countdownFillImage_).Required(),
          FIELD(countdownTimeText_).Required(), FIELD(waitingForManipulationBlockingPanel_).Required(),
          METHOD(OnStartRecordingButtonPressed), METHOD(OnStartRecordingAfterDelayButtonPressed),
          METHOD(OnStartRecordingAfterModelMoveButtonPressed), METHOD(StartRecording),
          METHOD(StartRecordingAfterModelMove), METHOD(OnCancelCountdownButtonPressed),
          METHOD(OnCancelWaitForManipulationButtonPressed), METHOD(OnPollRateIncrementSliderValueChanged),
          METHOD(OnEndRecordingOnCMACompletionToggleValueChanged),
          METHOD(OnRecordVideoDuringAnalysisToggleValueChanged), METHOD(OnVideoOptionsButtonPressed))

namespace {

PathAnalysisManager& Manager() {
  return *PathAnalysisManager::Instance;
}

}  // namespace

void PathAnalysisPageStartRecording::Initialise() {
  // The slider takes the possible step nearest to the stored rate, so its handler is called by
  // hand to show that step and store it back. The manager then uses the same interval that the
  // label names.
  pollRateSlider_->SetValueToNearestPossibleIncrement(PathAnalysisManager::RecorderPollRate(), false);
  OnPollRateIncrementSliderValueChanged();
  // The mode that comes with the event is ignored, because UpdateWaitingCover asks the manager
  // whether it is waiting.
  PathRecordingManager::Instance->NewTrackerReactionModeEntered.Add(
      this, [this](NewTrackerReactionMode) { UpdateWaitingCover(); });

  // Videos of paths are not offered to users.
  recordVideoDuringAnalysisToggle_->SetInteractable(false);
  recordVideoDuringAnalysisToggleCanvasGroup_->SetAlpha(0.3f);
  videoOptionsButton_->SetInteractable(false);
}

void PathAnalysisPageStartRecording::Display(bool isLinkedToCMA) {
  cmaModeLinked_ = isLinkedToCMA;
  cmaContentContainer_->SetActive(isLinkedToCMA);
  // Shows the stored setting; it is written in OnEndRecordingOnCMACompletionToggleValueChanged.
  endRecordingOnCMACompletionToggle_->SetOnQuietly(
      ComponentManipulationAnalysisManager::EndPathAnalysisRecordingOnCMACompletion());
  UpdateCountdownTimerDisplay();
  UpdateWaitingCover();
}

void PathAnalysisPageStartRecording::OnEndRecordingOnCMACompletionToggleValueChanged(bool isOn) {
  ComponentManipulationAnalysisManager::SetEndPathAnalysisRecordingOnCMACompletion(isOn);
}

void PathAnalysisPageStartRecording::OnPollRateIncrementSliderValueChanged() {
  const float seconds = pollRateSlider_->Value();
  // Only a value of exactly 1 takes the singular; 0.5 reads as "seconds".
  pollRateSliderValueText_->SetText(
      fmt::format("Sample every {} {}", engine::PlainNumber(seconds, 3), seconds == 1 ? "second" : "seconds"));
  PathAnalysisManager::SetRecorderPollRate(seconds);
}

// Starting ------------------------------------------------------------------------------------------------

void PathAnalysisPageStartRecording::OnStartRecordingAfterDelayButtonPressed(float seconds) {
  recordingDelay_ = seconds;
  PrepareManagerForRecording(RecordingType::Delay);
}

void PathAnalysisPageStartRecording::PrepareManagerForRecording(RecordingType type) {
  // Kept in a member because the dialog's answer can come after this method has returned.
  nextRecordingType_ = type;
  // Set at every start, to false as well, so that an earlier wish for a video doesn't carry over
  // to this recording. If the question below is cancelled, CancelRecordingVideo clears it again.
  Manager().Videos().SetCaptureVideoNextRecording(RecordVideoToggleValue());
  if (!RecordVideoToggleValue()) return StartInChosenWay();
  recordVideoConfirmationDialog_->Show(
      fmt::format("Paths will be limited to {} seconds when recording a video",
                  PathAnalysisManager::MAXIMUM_PATH_VIDEO_RECORDING_TIME),
      QuestionDialogViewModel::Buttons::YesCancel, [this] { StartInChosenWay(); }, nullptr,
      [this] { CancelRecordingVideo(); });
}

void PathAnalysisPageStartRecording::StartInChosenWay() {
  switch (nextRecordingType_) {
    case RecordingType::Immediate:
      return StartRecording();
    case RecordingType::Delay:
      return StartRecordingAfterDelay();
    case RecordingType::ModelMove:
      return StartRecordingAfterModelMove();
  }
}

void PathAnalysisPageStartRecording::StartRecording() {
  Manager().StartNewUserTransformRecording();
}

void PathAnalysisPageStartRecording::StartRecordingAfterModelMove() {
  Manager().StartNewRecordingAfterComponentManipulation();
}

void PathAnalysisPageStartRecording::StartRecordingAfterDelay() {
  const auto onTick = [this](float remaining) {
    // A tick below zero counts as 0, so the display never shows a negative time.
    countdownRemainingTime_ = std::max(remaining, 0.0f);
    UpdateCountdownTimerDisplay();
  };
  // The second callback carries no time. It makes the display ask the manager again whether there
  // is a countdown, which is what hides the container.
  Manager().StartNewRecordingAfterDelay(recordingDelay_, onTick, [this] { UpdateCountdownTimerDisplay(); });
  countdownTitleText_->SetText(
      fmt::format("Starting Recording after\n{} second delay...", engine::PlainNumber(recordingDelay_, 3)));
}

void PathAnalysisPageStartRecording::UpdateCountdownTimerDisplay() {
  countdownTimerContainer_->SetActive(Manager().HasStartRecordingAfterDelayCountdown());
  // The seconds are rounded up while the image shows how much of the current second has passed:
  // 2.25 seconds left gives "3" and a fill of 0.75. At a whole second, such as 3.0 or 0, the fill
  // is 1.
  countdownTimeText_->SetText(fmt::format("{:.0f}", std::ceil(countdownRemainingTime_)));
  countdownFillImage_->SetFillAmount(1 - std::fmod(countdownRemainingTime_, 1.0f));
}

void PathAnalysisPageStartRecording::UpdateWaitingCover() {
  waitingForManipulationBlockingPanel_->SetActive(Manager().IsWaitingForManipulationBeforeRecordingStart());
}

void PathAnalysisPageStartRecording::OnCancelCountdownButtonPressed() {
  Manager().CancelRecordAfterDelayCountdown();
  // The container's visibility comes from the manager, so this has to follow the cancel.
  UpdateCountdownTimerDisplay();
}

void PathAnalysisPageStartRecording::OnCancelWaitForManipulationButtonPressed() {
  // The cover isn't changed here; it is updated on NewTrackerReactionModeEntered and at the next
  // Display.
  Manager().CancelWaitForManipulation();
}

// The video -----------------------------------------------------------------------------------------------

bool PathAnalysisPageStartRecording::RecordVideoToggleValue() const {
  return recordVideoDuringAnalysisToggle_->IsOn();
}

void PathAnalysisPageStartRecording::CancelRecordingVideo() {
  // Cancelling the question starts no recording. The toggle and both video flags are cleared, so
  // the user has to press a start button again.
  recordVideoDuringAnalysisToggle_->SetOn(false);
  Manager().Videos().SetCaptureVideoNextRecording(false);
  Manager().Videos().SetIsCapturingPostRecordingVideo(false);
}

void PathAnalysisPageStartRecording::OnRecordVideoDuringAnalysisToggleValueChanged(bool isOn) {
  videoOptionsButton_->SetInteractable(isOn);
  // The indicator doesn't exist until an external camera has been placed, hence the test.
  if (auto* indicator = Manager().Panel()->VideoOptionsPanel()->CurrentAlternativeViewIndicator())
    indicator->Owner().SetActive(isOn);
}

void PathAnalysisPageStartRecording::OnVideoOptionsButtonPressed() {
  Manager().Panel()->ShowVideoOptionsPanel();
}

}  // namespace brindlow
