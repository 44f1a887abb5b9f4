/*
 * Declares the page and the state that its source files share. One state says whether the clock
 * runs and another which area is visible, and each is changed through a single setter that also
 * brings the video into step. The current definition supplies the name, the duration and the
 * clock, both for a single recording and for a comparison. Call Initialise before showing
 * anything, and ExitOverview when the page is left.
 */
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/data/Record.h"
#include "layoutmodel/paths/PathAnalysisDefinition.h"
#include "ui/lists/RowList.h"

namespace engine {
class AspectFitter;
class Slider;
class Sprite;
class UiImage;
class UiText;
class UiTexture;
class VideoPlayer;
}  // namespace engine

namespace brindlow {

class ButtonBehaviour;
class InputFieldEditGroup;
class PathAnalysisDefinitionDetailsRow;
class PathAnalysisPlaybackDurationIndicator;
class PathAnalysisVideoSelectionRow;
class PathOverviewObjectDetailsRow;
class PathRecorderGroup;
class ProgressPanelViewModel;
class UITooltipBehaviour;

// The page that shows one recording, or compares several, and plays them back on one clock. A new recording is named
// and kept here.
class PathAnalysisOverviewInterface : public engine::Component {
  RECORD(PathAnalysisOverviewInterface);

 public:
  using Definition = std::shared_ptr<PathAnalysisDefinition>;
  // Only Playing has a running clock. Scrubbing lasts while the slider is dragged; unlike Paused,
  // it uncovers the video, so the user can see the frame being sought.
  enum class PlaybackState { Playing, Paused, Scrubbing };
  // The first three are views of a single recording. The last one swaps in the comparison page and
  // its duration bars.
  enum class OverviewState { PlaybackListings, PlaybackVideo, VideoSelection, MultiplePathsOverview };

  // Connects the name field and the video picture, so it has to run before a recording is shown.
  void Initialise();
  // With `postRecordingVideo` it plays at once, for a video that can then be kept.
  void DisplayPathAnalysisInstance(Definition definition, bool postRecordingVideo);
  void DisplayCompletedRecording(PathRecorderGroup& group);
  // Drops the current recording and releases its paths if nobody else holds it. The list of a
  // comparison stays until ClearMultiplePathOverview.
  void ExitOverview();
  // The one on show, or the longest of a comparison.
  const Definition& CurrentPathAnalysisDefinition() const { return currentLongestPathAnalysisDefinition_; }

  // True for a recording that was just made and for a post-recording video. Starting or returning
  // to a comparison turns it off.
  bool CanSave() const { return reviewingRecordingAfterCreation_; }
  void OnSaveButtonPressed();
  void PageBackRequested(const std::string& question, std::function<void()> backAction);  // asks whether to keep it

  // Playback ------------------------------------------------------------------------------------------------
  double PathDuration() const;
  float PathProgress() const;
  double CurrentPlaybackTime() const;
  void SetPlaybackToStart();
  void OnPlayPauseButtonPressed();
  void OnScrubbingSliderValueChanged(float progress);
  void OnScrubbingSliderBeginDrag() { SetPlaybackState(PlaybackState::Scrubbing); }
  // Releasing the slider leaves the playback paused, even if it was running before the drag.
  void OnScrubbingSliderEndDrag() { SetPlaybackState(PlaybackState::Paused); }

  // Comparing (PathAnalysisOverviewInterfaceComparison.cpp) -------------------------------------------
  void DisplayMultiplePathAnalysisInstances(PathAnalysisDefinitionList definitions);
  void ReturnToMultiplePathOverview();  // from one of its recordings, with the colours and switches as they were
  // Leaves the overview state and the current definition as they are; those change when something
  // else is shown or the page is left.
  void ClearMultiplePathOverview();
  // Also while one of them is shown alone; empty without a comparison.
  const PathAnalysisDefinitionList& CurrentPathAnalysisDefinitions() const { return currentPathAnalysisDefinitions_; }
  // False while one of the compared recordings is shown alone, although the list is still filled
  // then.
  bool IsInMultiplePathOverview() const { return currentOverviewState_ == OverviewState::MultiplePathsOverview; }
  bool CurrentlyShowingPathAvatars() const { return currentlyShowingPathAvatars_; }
  bool CurrentlyShowingPathLines() const { return currentlyShowingPathLines_; }
  void OnShowHideAvatarsButtonPressed();
  void OnShowHidePathLinesButtonPressed();

  // Videos (PathAnalysisOverviewInterfaceVideo.cpp) ---------------------------------------------------
  void DisplayPathVideo(std::shared_ptr<PathVideo> video);
  engine::SceneObject* VideoOptionsButton() const;
  engine::SceneObject* VideoSelectionButtonContainer() const { return videoSelectionButtonContainer_; }
  void OnChangeViewTypeButtonPressed();
  void OnVideoSelectionPageButtonPressed() { SetOverviewState(OverviewState::VideoSelection); }
  void OnVideoOptionsButtonPressed();
  void OnMuteUnmuteButtonPressed() { SetPathVideoIsMuted(!pathVideoIsMuted_); }

  std::string CurrentPlaybackTimeString() const;

 protected:
  // Playback goes on while the panel is minimised, so the video is moved to the current time when
  // the page comes back.
  void OnEnable() override { CorrectVideoPlayerState(); }

 private:
  using Icon = std::shared_ptr<engine::Sprite>;

  void DisplayPathAnalysisDefinitionDetails(Definition definition, bool isNewRecording);
  void DisplayPaths(const PathAnalysisDefinition& definition);
  // The only writer of currentOverviewState_. Setting the member directly would leave the wrong
  // areas visible.
  void SetOverviewState(OverviewState state);
  void UpdateSaveElementsAvailability();
  bool CheckNameValidity(const std::string& name) const;
  void OnNameChangeApplied(const std::string& name);
  void ShowName();
  void RequestSaveToLayout(const std::function<void()>& followUp);

  // The only writer of currentPlaybackState_, which keeps the routine, the video and the play icon
  // in agreement.
  void SetPlaybackState(PlaybackState state);
  engine::Routine Play();
  void SetDisplayProgress(float progress);
  void UpdatePlaybackDisplayElements();

  void ShowComparison();
  void ApplyComparisonSwitches();

  void ChooseVideo();
  void EnableVideoUI(const PathVideo& video);
  void DisableVideoUI();
  engine::Routine LoadVideo(std::shared_ptr<PathVideo> video);
  void OpenVideoFile(const std::filesystem::path& file);
  // Can be called after any change of view, state, position or file. Outside the video view, or
  // without a file, it only pauses the player.
  void CorrectVideoPlayerState();
  void SetPathVideoIsMuted(bool isMuted);

  // Set in the scene.
  engine::Ref<ButtonBehaviour> saveButton_;
  engine::Ref<InputFieldEditGroup> nameField_;
  engine::Ref<engine::UiText> totalTimeText_, currentTimeText_;
  engine::Ref<engine::SceneObject> singleAnalysisPage_, listingArea_, listingRowParent_;
  engine::Ref<engine::SceneObject> comparisonPage_, comparisonRowParent_, durationBarContainer_;
  std::shared_ptr<engine::Template> listingRowTemplate_, comparisonRowTemplate_, durationBarTemplate_,
      videoRowTemplate_;
  engine::Ref<engine::Slider> scrubbingSlider_;
  engine::Ref<engine::UiImage> playPauseImage_, avatarsButtonImage_, linesButtonImage_, changeViewImage_, muteImage_;
  Icon playIcon_, pauseIcon_, showAvatarsIcon_, hideAvatarsIcon_, showLinesIcon_, hideLinesIcon_;
  Icon viewVideoIcon_, viewListingsIcon_, muteIcon_, unmuteIcon_;
  engine::Ref<engine::VideoPlayer> videoPlayer_;
  engine::Ref<engine::UiTexture> videoPicture_;
  engine::Ref<engine::AspectFitter> videoAspectFitter_;
  engine::Ref<engine::SceneObject> videoContainer_, videoPlaceholder_, muteButton_;
  engine::Ref<engine::SceneObject> videoSelectionButtonContainer_, videoSelectionView_, videoRowParent_;
  engine::Ref<ButtonBehaviour> videoOptionsButton_;
  engine::Ref<UITooltipBehaviour> changeViewTooltip_;  // on the button
  engine::Ref<ProgressPanelViewModel> videoDownloadProgressPanel_;

  // ExitOverview decides by the reference count whether this recording was kept. Another lasting
  // copy held by the page would make an unkept recording look kept, and its paths would not be
  // released.
  Definition currentLongestPathAnalysisDefinition_;
  // Kept while one of its recordings is shown alone, so that the comparison can be picked up
  // again.
  PathAnalysisDefinitionList currentPathAnalysisDefinitions_;
  RowList<PathOverviewObjectDetailsRow> instantiatedObjectDetailsRows_;
  RowList<PathAnalysisVideoSelectionRow> instantiatedVideoSelectionRows_;
  // Row i, duration bar i and definition i of a comparison belong together.
  RowList<PathAnalysisDefinitionDetailsRow> instantiatedDefinitionDetailsRows_;
  RowList<PathAnalysisPlaybackDurationIndicator> durationBars_;
  PlaybackState currentPlaybackState_ = PlaybackState::Paused;
  OverviewState currentOverviewState_ = OverviewState::PlaybackListings;
  // Both run on the display manager and use this page, so they do not end with the page being
  // hidden. ExitOverview stops them.
  engine::RoutineHandle playbackRoutine_, videoRoutine_;
  // Answers CanSave. Each way of showing something sets it anew, so it says nothing about the
  // recording itself.
  bool reviewingRecordingAfterCreation_ = false;
  // Carries the verdict on the last edited name from OnNameChangeApplied to RequestSaveToLayout.
  bool isNameRefused_ = false;
  // Goes back to unmuted each time a video is opened.
  bool pathVideoIsMuted_ = false;
  // This switch and the next are turned on for a new comparison and kept when the user returns to
  // it.
  bool currentlyShowingPathAvatars_ = true;
  bool currentlyShowingPathLines_ = true;
};

}  // namespace brindlow
