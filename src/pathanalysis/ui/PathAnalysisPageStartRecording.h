/*
 * Declares a page whose start buttons all pass through one private method, so that the question
 * about a video is asked in one place. The display variants differ only in whether the recording
 * is linked to a CMA, and the last link is remembered. Whether a countdown or a wait is running is
 * known by the manager; the plain fields here hold only what is to be shown or passed on.
 */
#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class CanvasGroup;
class Toggle;
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

class ButtonBehaviour;
class DiscreteIncrementSlider;
class QuestionDialogViewModel;

// The page that chooses the sampling interval and how a recording starts.
class PathAnalysisPageStartRecording : public engine::Component {
  RECORD(PathAnalysisPageStartRecording);

 public:
  // Selects the branch in StartInChosenWay; a new value needs a case there.
  enum class RecordingType { Immediate, Delay, ModelMove };

  void Initialise();
  void DisplayDefault() { Display(false); }
  void DisplayWithLinkedCMA() { Display(true); }
  // Keeps the link of the last display, for example when a cancelled recording brings the user
  // back.
  void DisplayCorrectInterface() { Display(cmaModeLinked_); }
  bool RecordVideoToggleValue() const;

  // These ask first when a video is wanted.
  void OnStartRecordingButtonPressed() { PrepareManagerForRecording(RecordingType::Immediate); }
  void OnStartRecordingAfterDelayButtonPressed(float seconds);
  void OnStartRecordingAfterModelMoveButtonPressed() { PrepareManagerForRecording(RecordingType::ModelMove); }
  // This and StartRecordingAfterModelMove start directly, without the question and without setting
  // the video flag.
  void StartRecording();
  void StartRecordingAfterModelMove();
  void OnCancelCountdownButtonPressed();
  void OnCancelWaitForManipulationButtonPressed();

  void OnPollRateIncrementSliderValueChanged();
  void OnEndRecordingOnCMACompletionToggleValueChanged(bool isOn);
  void OnRecordVideoDuringAnalysisToggleValueChanged(bool isOn);
  void OnVideoOptionsButtonPressed();

 private:
  void Display(bool isLinkedToCMA);
  void PrepareManagerForRecording(RecordingType type);
  void StartInChosenWay();
  void StartRecordingAfterDelay();
  void CancelRecordingVideo();
  void UpdateCountdownTimerDisplay();
  void UpdateWaitingCover();

  engine::Ref<DiscreteIncrementSlider> pollRateSlider_;
  engine::Ref<engine::UiText> pollRateSliderValueText_;
  engine::Ref<engine::Toggle> recordVideoDuringAnalysisToggle_, endRecordingOnCMACompletionToggle_;
  engine::Ref<engine::CanvasGroup> recordVideoDuringAnalysisToggleCanvasGroup_;
  engine::Ref<QuestionDialogViewModel> recordVideoConfirmationDialog_;
  engine::Ref<ButtonBehaviour> videoOptionsButton_;
  engine::Ref<engine::SceneObject> cmaContentContainer_, countdownTimerContainer_, waitingForManipulationBlockingPanel_;
  engine::Ref<engine::UiText> countdownTitleText_, countdownTimeText_;
  engine::Ref<engine::UiImage> countdownFillImage_;

  // Written before the question is asked and read once it is answered.
  RecordingType nextRecordingType_ = RecordingType::Immediate;
  // Seconds left at the last tick, at least 0.
  float countdownRemainingTime_ = 0;
  // In seconds; set by the delay button before PrepareManagerForRecording, since
  // StartRecordingAfterDelay takes no argument.
  float recordingDelay_ = 0;
  bool cmaModeLinked_ = false;
};

}  // namespace brindlow
