/*
 * Fills the page with one recording, lets the user name and keep it, and runs the playback clock.
 * Both ways of showing a single recording set the review flag and then go through
 * DisplayPathAnalysisDefinitionDetails, which stores the definition, builds the rows, rewinds and
 * picks a video. The slider holds the playback position, and the time shown, the path displays and
 * the video are all derived from it. Saving first commits the name being edited, and a refused
 * name stops the save. ExitOverview ends the playback and lets go of the recording.
 */
#include "pathanalysis/ui/PathAnalysisOverviewInterface.h"

#include "engine/data/Fields.h"
#include "engine/media/VideoPlayer.h"
#include "engine/ui/AspectFitter.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiInput.h"
#include "engine/ui/UiText.h"
#include "pathanalysis/display/PathDisplay.h"
#include "pathanalysis/display/PathDisplayManager.h"
#include "pathanalysis/PathAnalysisManager.h"
#include "pathanalysis/recording/PathRecorderGroup.h"
#include "pathanalysis/recording/PathRecordingManager.h"
#include "pathanalysis/ui/PathAnalysisPanel.h"
#include "pathanalysis/ui/PathOverviewObjectDetailsRow.h"
#include "shell/DisplayText.h"
#include "ui/feedback/ButtonBehaviour.h"
#include "ui/messages/ErrorPanelViewModel.h"
#include "ui/messages/ProgressPanelViewModel.h"
#include "ui/messages/QuestionDialogViewModel.h"
#include "ui/tooltips/HoverTooltips.h"
#include "ui/widgets/InputFieldEditGroup.h"

namespace brindlow {

// Each reference that the header marks as set in the scene is required here, because the methods
// use them without null checks. A new scene field belongs in this list as well.
COMPONENT(PathAnalysisOverviewInterface, FIELD(saveButton_).Required(), FIELD(nameField_).Required(),
          FIELD(totalTimeText_).Required(), FIELD(currentTimeText_).Required(), FIELD(singleAnalysisPage_).Required(),
          FIELD(listingArea_).Required(), FIELD(listingRowParent_).Required(), FIELD(comparisonPage_).Required(),
          FIELD(comparisonRowParent_).Required(), FIELD(durationBarContainer_).Required(),
          FIELD(listingRowTemplate_).Required(), FIELD(comparisonRowTemplate_).Required(),
          FIELD(durationBarTemplate_).Required(), FIELD(videoRowTemplate_).Required(),
          FIELD(scrubbingSlider_).Required(), FIELD(playPauseImage_).Required(), FIELD(avatarsButtonImage_).Required(),
          FIELD(linesButtonImage_).Required(), FIELD(changeViewImage_).Required(), FIELD(muteImage_).Required(),
          FIELD(playIcon_).Required(), FIELD(pauseIcon_).Required(), FIELD(showAvatarsIcon_).Required(),
          FIELD(hideAvatarsIcon_).Required(), FIELD(showLinesIcon_).Required(), FIELD(hideLinesIcon_).Required(),
          FIELD(viewVideoIcon_).Required(), FIELD(viewListingsIcon_).Required(), FIELD(muteIcon_).Required(),
          FIELD(unmuteIcon_).Required(), FIELD(videoPlayer_).Required(), FIELD(videoPicture_).Required(),
          FIELD(videoAspectFitter_).Required(), FIELD(videoContainer_).Required(), FIELD(videoPlaceholder_).Required(),
          FIELD(muteButton_).Required(), FIELD(videoSelectionButtonContainer_).Required(),
          FIELD(videoSelectionView_).Required(), FIELD(videoRowParent_).Required(),
          FIELD(videoOptionsButton_).Required(), FIELD(changeViewTooltip_).Required(),
          FIELD(videoDownloadProgressPanel_).Required(), METHOD(OnSaveButtonPressed), METHOD(OnPlayPauseButtonPressed),
          METHOD(OnScrubbingSliderValueChanged), METHOD(OnScrubbingSliderBeginDrag), METHOD(OnScrubbingSliderEndDrag),
          METHOD(OnShowHideAvatarsButtonPressed), METHOD(OnShowHidePathLinesButtonPressed),
          METHOD(OnChangeViewTypeButtonPressed), METHOD(OnVideoSelectionPageButtonPressed),
          METHOD(OnVideoOptionsButtonPressed), METHOD(OnMuteUnmuteButtonPressed))

namespace {

constexpr const char* ERROR_MESSAGE_NAME_EMPTY = "The name must not be empty, please enter a name";
constexpr const char* ERROR_MESSAGE_NAME_NOT_UNIQUE =
    "This name has already been used for a Path Analysis, please use a different name";

// Dereferences the instance unchecked, so the manager has to exist before the page is used.
PathAnalysisManager& Manager() {
  return *PathAnalysisManager::Instance;
}

}  // namespace

void PathAnalysisOverviewInterface::Initialise() {
  // RequestSaveToLayout reads isNameRefused_ straight after accepting the edit, so it counts on
  // this handler having run by then.
  nameField_->ValueEditAccepted.Add(this, &PathAnalysisOverviewInterface::OnNameChangeApplied);
  // The picture gets its texture only when the player has finished preparing. DisableVideoUI takes
  // it away again.
  videoPlayer_->PrepareCompleted.Add(this, [this] { videoPicture_->SetTexture(videoPlayer_->Target()); });
  // On a fresh page there is no recording and the review flag is down, so this hides the save
  // button and locks the name.
  UpdateSaveElementsAvailability();
  videoOptionsButton_->SetInteractable(false);  // videos of paths are not offered to users
}

// One recording -------------------------------------------------------------------------------------------

void PathAnalysisOverviewInterface::DisplayCompletedRecording(PathRecorderGroup& group) {
  // Set before the page is filled, because filling it ends with a check of CanSave, which returns
  // this flag.
  reviewingRecordingAfterCreation_ = true;
  DisplayPathAnalysisDefinitionDetails(group.GetDefinition(true), true);
}

// Fills the page as for a recording that is already kept. For a post-recording video the review
// flag then goes up, so that CanSave holds, while the name stays locked and playback begins at
// once.
void PathAnalysisOverviewInterface::DisplayPathAnalysisInstance(Definition definition, bool postRecordingVideo) {
  reviewingRecordingAfterCreation_ = false;
  DisplayPathAnalysisDefinitionDetails(std::move(definition), false);
  if (!postRecordingVideo) return;
  reviewingRecordingAfterCreation_ = true;
  // The page was filled with the flag down, so the save button has to be brought up to date during
  // a capture. Otherwise it stays hidden.
  if (Manager().Videos().IsCapturingPostRecordingVideo()) UpdateSaveElementsAvailability();
  // Has to follow the update above, which makes the name editable whenever CanSave holds.
  nameField_->SetCanEdit(false);
  SetPlaybackState(PlaybackState::Playing);
}

void PathAnalysisOverviewInterface::DisplayPathAnalysisDefinitionDetails(Definition definition, bool isNewRecording) {
  // Stored first, since ShowName, the playback methods and ChooseVideo all read it through
  // CurrentPathAnalysisDefinition.
  currentLongestPathAnalysisDefinition_ = definition;
  // Comes before DisplayPaths, which reads CurrentPathDisplay from each path.
  PathDisplayManager::Instance->DisplayMultiplePaths(definition->Paths, definition->RecordingPlatform);
  ShowName();
  DisplayPaths(*definition);
  totalTimeText_->SetText(definition->GetElapsedTimeString());
  VideoOptionsButton()->SetActive(!isNewRecording && Manager().IsHost());
  // Also leaves the comparison state. DisableVideoUI, which ChooseVideo can reach, returns to the
  // listings only outside a comparison.
  SetOverviewState(OverviewState::PlaybackListings);
  // Rewinds before a video is chosen, so a video opened next is lined up with the start and not
  // with the position of the recording shown before.
  SetPlaybackToStart();
  ChooseVideo();
  UpdateSaveElementsAvailability();
}

// The hands have no rows; they take the head's colour.
void PathAnalysisOverviewInterface::DisplayPaths(const PathAnalysisDefinition& definition) {
  std::vector<Path*> listed;
  std::vector<engine::Ref<PathDisplay>> hands;
  PathDisplay* head = nullptr;
  for (const std::shared_ptr<Path>& path : definition.Paths) {
    const TrackedObjectType type = path->TrackedObjectType;
    // Should there be several User paths, the last one counts as the head.
    if (type == TrackedObjectType::User) head = path->CurrentPathDisplay;
    // Every type other than User and Component is treated as a hand. One User path, one Component
    // path and two others give two rows, and two displays for the head to manage.
    if (type == TrackedObjectType::User || type == TrackedObjectType::Component)
      listed.push_back(path.get());
    else
      hands.push_back(path->CurrentPathDisplay);
  }
  // Without a User path there is no head to take the hands, and the collected references are
  // dropped.
  if (head) head->ManageAdditionalDisplays(std::move(hands));
  instantiatedObjectDetailsRows_.Show(
      *listingRowTemplate_, *listingRowParent_, listed.size(),
      [&](PathOverviewObjectDetailsRow& row, size_t i) { row.SetLinkedContent(*listed[i]); });
}

// The one place where the overview state changes, so the visible areas always match it. The
// listings, the video and the video selection share the single-recording page, and at most one of
// them is active.
void PathAnalysisOverviewInterface::SetOverviewState(OverviewState state) {
  using enum OverviewState;
  currentOverviewState_ = state;
  singleAnalysisPage_->SetActive(state != MultiplePathsOverview);
  comparisonPage_->SetActive(state == MultiplePathsOverview);
  durationBarContainer_->SetActive(state == MultiplePathsOverview);
  listingArea_->SetActive(state == PlaybackListings);
  videoContainer_->SetActive(state == PlaybackVideo);
  videoSelectionView_->SetActive(state == VideoSelection);
  if (state == VideoSelection) {
    videoSelectionButtonContainer_->SetActive(false);
    changeViewTooltip_->Owner().SetActive(false);  // there is nothing to change to before a video is chosen
  }

  // The button shows where it leads, not where the user is: in the listings it carries the video
  // icon.
  changeViewImage_->SetSprite(state == PlaybackListings ? viewVideoIcon_ : viewListingsIcon_);
  changeViewTooltip_->SetName(state == PlaybackListings ? "View Recorded Video" : "View Path Listings");
  changeViewTooltip_->SetEnabled(false);  // hides the old text
  changeViewTooltip_->SetEnabled(true);
  // Pauses the video when its view is left, and moves it to the current playback time when the
  // view is entered.
  CorrectVideoPlayerState();
}

void PathAnalysisOverviewInterface::ExitOverview() {
  // The playback routine runs on the display manager, so it would go on after this page is left if
  // it were not stopped here.
  SetPlaybackState(PlaybackState::Paused);
  DisableVideoUI();
  VideoOptionsButton()->SetActive(false);
  PathDisplayManager::Instance->ClearAllDisplays();
  // Moves the page's own reference into a local, so the count below shows who else holds the
  // recording. A count of 1 means nobody does, and its paths can be released. With nothing on show
  // the count is 0 and the step is skipped.
  const Definition shown = std::exchange(currentLongestPathAnalysisDefinition_, nullptr);
  if (shown.use_count() == 1) ReleasePaths(std::move(shown->Paths));  // a new recording that was not kept
  // The definition is gone by now, so the save button is hidden even if the review flag is still
  // up.
  UpdateSaveElementsAvailability();
}

// Naming and keeping --------------------------------------------------------------------------------------

void PathAnalysisOverviewInterface::UpdateSaveElementsAvailability() {
  saveButton_->Owner().SetActive(CurrentPathAnalysisDefinition() && CanSave());
  saveButton_->SetInteractable(CanSave());
  nameField_->SetCanEdit(CanSave());
}

// Needs a recording on show, as the definition is dereferenced unchecked.
void PathAnalysisOverviewInterface::ShowName() {
  nameField_->SetText(CurrentPathAnalysisDefinition()->Name);
  nameField_->SetInputFieldToDisplayText();
}

bool PathAnalysisOverviewInterface::CheckNameValidity(const std::string& name) const {
  // The name is locked while such a video is captured, so neither the empty check nor the
  // uniqueness check applies.
  if (Manager().Videos().IsCapturingPostRecordingVideo()) return true;
  // The empty test comes first, so the manager is asked only about real names. Either failure
  // falls through to the error, whose text depends on which one it was.
  if (!name.empty() && Manager().CheckNewInstanceNameIsUnique(name)) return true;
  Manager().Panel()->ErrorPanel()->ShowError("Invalid Name",
                                             name.empty() ? ERROR_MESSAGE_NAME_EMPTY : ERROR_MESSAGE_NAME_NOT_UNIQUE);
  return false;
}

void PathAnalysisOverviewInterface::OnNameChangeApplied(const std::string& name) {
  // Remembered for RequestSaveToLayout, which has no other way to learn that the edit was turned
  // down.
  isNameRefused_ = !CheckNameValidity(name);
  if (isNameRefused_)
    engine::UiInput::Get().CancelClick(Manager().Panel()->Owner());  // or "Save" would keep it under the old name
  else
    CurrentPathAnalysisDefinition()->Name = name;
  // Runs after both outcomes. After a refusal the definition still has its old name, so this
  // undoes what was typed.
  ShowName();
}

void PathAnalysisOverviewInterface::OnSaveButtonPressed() {
  RequestSaveToLayout(nullptr);
}

void PathAnalysisOverviewInterface::RequestSaveToLayout(const std::function<void()>& followUp) {
  // Commits a name that is still being typed. OnNameChangeApplied then decides whether it is
  // refused.
  nameField_->OnAcceptEditButtonPressed();
  if (isNameRefused_) return;  // the page stays open for another one
  // The callback captures nothing and reaches the panel and the recorder through their instances,
  // so it does not depend on this page.
  Manager().SavePathAnalysisDefinitionToLayout(CurrentPathAnalysisDefinition(), [] {
    Manager().Panel()->OnNewRecordingSaved();
    PathRecordingManager::Instance->ClearCurrentRecorderGroup();
  });
  // Runs once the save call has returned, and not at all after a refused name. The save button
  // passes nullptr, so there is nothing to run.
  if (followUp) followUp();
}

// The first handler saves and then goes back, unless the name is refused; the second goes back
// without saving. The action is captured by value because the parameter does not outlive this
// call.
void PathAnalysisOverviewInterface::PageBackRequested(const std::string& question, std::function<void()> backAction) {
  Manager().Panel()->QuestionDialog()->Show(
      question, QuestionDialogViewModel::Buttons::All, [this, backAction] { RequestSaveToLayout(backAction); },
      backAction);
}

// Playback ------------------------------------------------------------------------------------------------

double PathAnalysisOverviewInterface::PathDuration() const {
  // With no recording the duration is 0, which also ends the loop in Play.
  return CurrentPathAnalysisDefinition() ? CurrentPathAnalysisDefinition()->GetTotalElapsedTime() : 0;
}

// The slider's value from 0 to 1 is the only stored position. Anything that moves the playback has
// to move the slider.
float PathAnalysisOverviewInterface::PathProgress() const {
  return scrubbingSlider_->Value();
}

double PathAnalysisOverviewInterface::CurrentPlaybackTime() const {
  // In a comparison this is a time on the clock of the longest recording.
  return CurrentPathAnalysisDefinition() ? CurrentPathAnalysisDefinition()->GetTimeFromProgress01(PathProgress()) : 0;
}

std::string PathAnalysisOverviewInterface::CurrentPlaybackTimeString() const {
  return VantorHelpers::GetTimeDisplayString(CurrentPlaybackTime());
}

void PathAnalysisOverviewInterface::SetPlaybackState(PlaybackState state) {
  // The exchange stores the new state and returns the old one. Asking for the current state again
  // does nothing, so a second request to play does not restart the routine.
  if (std::exchange(currentPlaybackState_, state) == state) return;
  // Stopped on every change, so there is never more than one clock. Paused and Scrubbing have
  // none.
  playbackRoutine_.Stop();
  // Not a routine of the page, because playback continues while the panel is minimised.
  if (state == PlaybackState::Playing) playbackRoutine_ = PathDisplayManager::Instance->StartRoutine(Play());
  CorrectVideoPlayerState();
  UpdatePlaybackDisplayElements();
}

// Starts at the slider's position and then counts in a local variable, without reading the slider
// again. With a duration of 10, a start at 4 and steps of 0.5, the loop shows 4, 4.5 and so on up
// to 9.5. At 10 it ends, and the progress is set to 1.
engine::Routine PathAnalysisOverviewInterface::Play() {
  for (double time = CurrentPlaybackTime(); time < PathDuration(); time += engine::Clock::Step()) {
    // Leaves the video alone, which plays by itself. Going through OnScrubbingSliderValueChanged
    // would pause and seek it on every frame.
    SetDisplayProgress(CurrentPathAnalysisDefinition()->GetProgress01FromTime(time));
    co_await engine::NextFrame();
  }
  // The steps rarely land exactly on the end. Setting it here also lets the play button recognise
  // a finished playback.
  SetDisplayProgress(1);
  // Cleared first, because SetPlaybackState stops the stored routine, and that would be this one
  // while it is still running.
  playbackRoutine_ = {};
  SetPlaybackState(PlaybackState::Paused);
}

void PathAnalysisOverviewInterface::SetDisplayProgress(float progress) {
  // Set quietly so that this change does not come back as a user's move of the slider. It also has
  // to come first, since CurrentPlaybackTime is worked out from the slider.
  scrubbingSlider_->SetValueQuietly(progress);
  // All displays get the same time, not the same fraction, so compared recordings run side by side
  // at their real pace.
  PathDisplayManager::Instance->SetAllDisplaysProgress(CurrentPlaybackTime());
  UpdatePlaybackDisplayElements();
}

void PathAnalysisOverviewInterface::UpdatePlaybackDisplayElements() {
  playPauseImage_->SetSprite(currentPlaybackState_ == PlaybackState::Playing ? pauseIcon_ : playIcon_);
  // Without a recording the text keeps its last value.
  if (const Definition& definition = CurrentPathAnalysisDefinition())
    currentTimeText_->SetText(CurrentPlaybackTimeString() + " / " + definition->GetElapsedTimeString());
}

void PathAnalysisOverviewInterface::SetPlaybackToStart() {
  // Paused first, or a running clock would write its own time back to the slider on the next
  // frame.
  SetPlaybackState(PlaybackState::Paused);
  // Takes the same path as a move of the slider, so the video is rewound too.
  OnScrubbingSliderValueChanged(0);
}

void PathAnalysisOverviewInterface::OnPlayPauseButtonPressed() {
  if (currentPlaybackState_ == PlaybackState::Playing) return SetPlaybackState(PlaybackState::Paused);
  // Starts over after a finished playback. Play reads its start from the slider, and at the end it
  // would finish at once, so the rewind comes before the change of state.
  if (PathProgress() >= 1) SetDisplayProgress(0);
  SetPlaybackState(PlaybackState::Playing);
}

void PathAnalysisOverviewInterface::OnScrubbingSliderValueChanged(float progress) {
  SetDisplayProgress(progress);
  // A jump of the slider does not change the playback state, so the video has to be moved
  // explicitly.
  CorrectVideoPlayerState();
}

}  // namespace brindlow
