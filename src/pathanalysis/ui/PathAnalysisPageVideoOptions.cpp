/*
 * Chooses between a head view and an external view for the next video, and starts a video of a
 * path that is already recorded. The toggle handlers pass the type to the manager's video object
 * and show or hide an indicator that carries the external camera. The indicator is made when first
 * needed and then reused, so its place outlasts a closing of the page. What the page offers
 * depends on the panel's state: in StartRecording the record button is hidden, and closing leaves
 * the indicator visible.
 */
#include "pathanalysis/ui/PathAnalysisPageVideoOptions.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/ui/Toggle.h"
#include "input/player/VQPlayerManager.h"
#include "input/pointer/GazeManager.h"
#include "pathanalysis/display/AlternativeVideoViewIndicator.h"
#include "pathanalysis/PathAnalysisManager.h"
#include "pathanalysis/ui/PathAnalysisOverviewInterface.h"
#include "pathanalysis/ui/PathAnalysisPanel.h"
#include "ui/feedback/ButtonBehaviour.h"
#include "ui/messages/ErrorPanelViewModel.h"
#include "ui/messages/QuestionDialogViewModel.h"

namespace brindlow {

COMPONENT(PathAnalysisPageVideoOptions, FIELD(headViewToggle_).Required(), FIELD(alternativeViewToggle_).Required(),
          FIELD(selectCameraViewButton_).Required(), FIELD(recordVideoButton_).Required(),
          FIELD(alternativeViewIndicatorTemplate_).Required(), METHOD(OnHeadViewToggleValueChange),
          METHOD(OnAlternativeViewToggleValueChanged), METHOD(OnSelectCameraViewButtonPressed),
          METHOD(OnRecordVideoButtonPressed), METHOD(OnCancelRecordingVideoButtonPressed),
          METHOD(OnMuteUnmuteMicrophoneButtonPressed), METHOD(OnCloseButtonPressed))

namespace {

PathAnalysisManager& Manager() {
  return *PathAnalysisManager::Instance;
}

bool IsBeforeRecording() {
  return Manager().Panel()->CurrentInterfaceState() == InterfaceState::StartRecording;
}

bool HasHeadView(const PathAnalysisDefinition& definition) {
  // PathVideos can be unset, so it is tested before it is dereferenced.
  return definition.PathVideos &&
         std::ranges::count(*definition.PathVideos, PathVideoType::HeadView, &PathVideo::Type) > 0;
}

}  // namespace

void PathAnalysisPageVideoOptions::Show() {
  Owner().SetActive(true);
  if (AlternativeViewToggleValue()) ShowIndicator();
  // Before a recording there is no finished path to film.
  recordVideoButton_->SetActive(!IsBeforeRecording());
  selectCameraViewButton_->SetInteractable(!headViewToggle_->IsOn());
}

void PathAnalysisPageVideoOptions::OnCloseButtonPressed() {
  // Before a recording the indicator stays up after closing; PathAnalysisPanel hides it when the
  // user goes back from the start page.
  if (!IsBeforeRecording()) HideIndicator();
  Owner().SetActive(false);
}

bool PathAnalysisPageVideoOptions::AlternativeViewToggleValue() const {
  return alternativeViewToggle_->IsOn();
}

void PathAnalysisPageVideoOptions::OnHeadViewToggleValueChange(bool isOn) {
  // Switching a view off does nothing by itself; the handler of the view that is switched on sets
  // the type and the indicator.
  if (!isOn) return;
  selectCameraViewButton_->SetInteractable(false);
  Manager().Videos().SetNextRecordingVideoType(PathVideoType::HeadView);
  HideIndicator();
}

void PathAnalysisPageVideoOptions::OnAlternativeViewToggleValueChanged(bool isOn) {
  // PathAnalysisPanel also calls this with true on entering StartRecording, to restore the type
  // and the indicator although the toggle hasn't changed.
  if (!isOn) return;
  selectCameraViewButton_->SetInteractable(true);
  Manager().Videos().SetNextRecordingVideoType(PathVideoType::ExternalView);
  ShowIndicator();
}

void PathAnalysisPageVideoOptions::ShowIndicator() {
  // The first time, an indicator is made at the user's head; after that it reappears where it was
  // left.
  if (currentAlternativeViewIndicator_)
    currentAlternativeViewIndicator_->Owner().SetActive(true);
  else
    OnSelectCameraViewButtonPressed();
}

void PathAnalysisPageVideoOptions::HideIndicator() {
  if (currentAlternativeViewIndicator_) currentAlternativeViewIndicator_->Owner().SetActive(false);
}

void PathAnalysisPageVideoOptions::OnSelectCameraViewButtonPressed() {
  // Pressing the button again moves the one indicator and makes no second one.
  if (!currentAlternativeViewIndicator_)
    currentAlternativeViewIndicator_ =
        alternativeViewIndicatorTemplate_->Make(&Manager().Owner())->Get<AlternativeVideoViewIndicator>();
  AlternativeVideoViewIndicator& indicator = *currentAlternativeViewIndicator_;
  indicator.Owner().SetActive(true);
  // The position goes to the whole indicator but the rotation only to its camera container, so the
  // indicator's own object isn't turned with the gaze.
  indicator.Owner().SetPosition(VQPlayerManager::Instance->GetPosition(PlayerPositioningType::HeadPosition));
  indicator.CameraContainer()->SetRotation(GazeManager::Instance->PlayerCamera()->Owner().Rotation());
  Manager().Videos().SetCurrentAlternativeViewCamera(indicator.Camera());
}

void PathAnalysisPageVideoOptions::OnRecordVideoButtonPressed() {
  constexpr int kLongest = PathAnalysisManager::MAXIMUM_PATH_VIDEO_RECORDING_TIME;
  // A path of exactly kLongest seconds still starts without the question.
  if (Manager().Panel()->OverviewPage()->PathDuration() <= kLongest) return RecordVideo();
  Manager().Panel()->QuestionDialog()->Show(
      fmt::format("Note this Video may be large and take longer to upload as the Path is over {} seconds long",
                  kLongest),
      QuestionDialogViewModel::Buttons::YesCancel, [this] { RecordVideo(); });
}

void PathAnalysisPageVideoOptions::RecordVideo() {
  // Looked up here and not when the button was pressed, because the question may have been
  // answered in between. Without a current definition nothing starts.
  const auto definition = Manager().Panel()->OverviewPage()->CurrentPathAnalysisDefinition();
  if (!definition) return;
  // Only a second head view is refused; this check puts no limit on external views.
  if (headViewToggle_->IsOn() && HasHeadView(*definition))
    return Manager().Panel()->ErrorPanel()->ShowError("Invalid Video Type",
                                                      "The current path already has a head view video recording.");
  // Closing comes first, because outside StartRecording it also hides the indicator before the
  // capture begins.
  OnCloseButtonPressed();
  Manager().Videos().EnablePostRecordingVideoSetup();
  Manager().Videos().StartRecordingVideoCapture(true);
}

void PathAnalysisPageVideoOptions::OnCancelRecordingVideoButtonPressed() {
  Manager().Videos().CancelPostRecordingVideo();
}

void PathAnalysisPageVideoOptions::OnMuteUnmuteMicrophoneButtonPressed() {
  Manager().Videos().SetCaptureAudioInVideoRecordings(!Manager().Videos().CaptureAudioInVideoRecordings());
}

}  // namespace brindlow
