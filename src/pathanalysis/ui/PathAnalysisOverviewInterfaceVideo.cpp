// The overview's videos. They are brought in step with the playback when it starts, stops or jumps.
#include <filesystem>

#include "engine/media/VideoPlayer.h"
#include "engine/ui/AspectFitter.h"
#include "engine/ui/UiImage.h"
#include "media/capture/VideoCaptureManager.h"
#include "pathanalysis/display/PathDisplayManager.h"
#include "pathanalysis/PathAnalysisManager.h"
#include "pathanalysis/ui/PathAnalysisOverviewInterface.h"
#include "pathanalysis/ui/PathAnalysisPanel.h"
#include "pathanalysis/ui/PathAnalysisVideoSelectionRow.h"
#include "ui/feedback/ButtonBehaviour.h"
#include "ui/messages/ErrorPanelViewModel.h"
#include "ui/messages/ProgressPanelViewModel.h"
#include "ui/tooltips/HoverTooltips.h"

namespace brindlow {

namespace {

constexpr float DEFAULT_ASPECT_RATIO = 16.0f / 9;

// With an error code the check does not throw, and a path that cannot be examined counts as
// missing.
bool Exists(const std::filesystem::path& file) {
  std::error_code unreadable;
  return std::filesystem::exists(file, unreadable);
}

}  // namespace

engine::SceneObject* PathAnalysisOverviewInterface::VideoOptionsButton() const {
  return &videoOptionsButton_->Owner();
}

void PathAnalysisOverviewInterface::OnVideoOptionsButtonPressed() {
  PathAnalysisManager::Instance->Panel()->ShowVideoOptionsPanel();
}

// The one that was just captured, else the recording's first.
void PathAnalysisOverviewInterface::ChooseVideo() {
  PathAnalysisManager& manager = *PathAnalysisManager::Instance;
  // Works on a copy, so dropping entries below does not change the recording. A recording without
  // a video list gives an empty one.
  auto videos = CurrentPathAnalysisDefinition()->PathVideos.value_or(std::vector<std::shared_ptr<PathVideo>>());
  // Entries without an identifier get no row, as DisplayPathVideo has nothing to load for them.
  std::erase_if(videos, [](const std::shared_ptr<PathVideo>& video) { return video->PathVideoGUID.IsEmpty(); });
  instantiatedVideoSelectionRows_.Show(
      *videoRowTemplate_, *videoRowParent_, videos.size(),
      [&](PathAnalysisVideoSelectionRow& row, size_t i) { row.SetLinkedInstance(videos[i], this); });

  const VideoCaptureManager* capture = manager.Videos().CurrentVideoCaptureManager();
  // The captured file is taken only if a capture manager exists, a capture was asked for and a
  // path is known. If one of these fails, the recording's own videos are used.
  if (capture && manager.Videos().CaptureVideoNextRecording() &&
      !manager.Videos().CurrentVideoRecordingFilePath().empty()) {
    // Uses up the request, so the next recording shown does not pick up the same file.
    manager.Videos().SetCaptureVideoNextRecording(false);
    // This temporary entry only supplies the size for the picture. The file is opened directly,
    // without LoadVideo.
    EnableVideoUI({.VideoResolution = {capture->RecordingWidth(), capture->RecordingHeight()}});
    OpenVideoFile(manager.Videos().CurrentVideoRecordingFilePath());
  } else if (!videos.empty()) {
    DisplayPathVideo(videos.front());
  } else {
    DisableVideoUI();
  }
}

void PathAnalysisOverviewInterface::DisplayPathVideo(std::shared_ptr<PathVideo> video) {
  // Also stops the load of a video chosen earlier, so that one cannot open over this one later.
  EnableVideoUI(*video);
  if (!video->PathVideoGUID.IsEmpty()) videoRoutine_ = PathDisplayManager::Instance->StartRoutine(LoadVideo(video));
}

void PathAnalysisOverviewInterface::EnableVideoUI(const PathVideo& video) {
  // Resets first, because it hides the elements shown below and may switch back to the listings.
  DisableVideoUI();
  changeViewTooltip_->Owner().SetActive(true);
  // Choosing makes sense only with at least two videos. The count comes from the rows that
  // ChooseVideo filled.
  videoSelectionButtonContainer_->SetActive(instantiatedVideoSelectionRows_.size() > 1);
  muteButton_->SetActive(true);
  SetPathVideoIsMuted(false);
  videoPlaceholder_->SetActive(true);
  const engine::Vec2 size(video.VideoResolution);
  // A size of 1920 by 1080 gives about 1.78. If either side is below 1, as in an unset size, the
  // default is used, which also avoids dividing by zero.
  videoAspectFitter_->SetAspectRatio(size.x >= 1 && size.y >= 1 ? size.x / size.y : DEFAULT_ASPECT_RATIO);
  SetOverviewState(OverviewState::PlaybackVideo);
}

void PathAnalysisOverviewInterface::DisableVideoUI() {
  videoRoutine_.Stop();
  // A load stopped halfway never reaches its own final progress, so the panel is completed here.
  videoDownloadProgressPanel_->SetProgress(1);
  videoPlayer_->SetFile({});
  videoPicture_->SetTexture(nullptr);
  changeViewTooltip_->Owner().SetActive(false);
  videoSelectionButtonContainer_->SetActive(false);
  muteButton_->SetActive(false);
  // A comparison has no video view and must keep its own page when this is called on the way out.
  if (!IsInMultiplePathOverview()) SetOverviewState(OverviewState::PlaybackListings);
}

engine::Routine PathAnalysisOverviewInterface::LoadVideo(std::shared_ptr<PathVideo> video) {
  const std::filesystem::path file = PathAnalysisVideos::GetFilePathForPathVideo(*video);
  Arrival arrival;
  // A file that is already on disk is opened without a download.
  if (!Exists(file)) {
    videoDownloadProgressPanel_->ShowProgress("Downloading Video...");
    videoDownloadProgressPanel_->SetProgress(0);
    arrival = co_await PathAnalysisVideos::DownloadPathVideo(video);
    videoDownloadProgressPanel_->SetProgress(1);
  }
  // The file decides, not the result of the download, which only adds advice to the error message.
  if (Exists(file)) co_return OpenVideoFile(file);
  // Cleared before DisableVideoUI, which would otherwise stop this routine before the error is
  // shown.
  videoRoutine_ = {};
  DisableVideoUI();
  PathAnalysisManager::Instance->Panel()->ErrorPanel()->ShowError(
      "Video Download Error",
      "The Video for this Path Analysis could not be downloaded at this time.\n" + arrival.Advice());
}

void PathAnalysisOverviewInterface::OpenVideoFile(const std::filesystem::path& file) {
  videoPlayer_->SetFile(file);
  // The new file still has to be prepared and moved to the current time, which may have advanced
  // during a download.
  CorrectVideoPlayerState();
}

void PathAnalysisOverviewInterface::CorrectVideoPlayerState() {
  // The player ends up paused unless the last steps start it again, so leaving the video view
  // needs no case of its own.
  videoPlayer_->Pause();
  if (currentOverviewState_ != OverviewState::PlaybackVideo || videoPlayer_->File().empty()) return;
  if (!videoPlayer_->IsPrepared()) videoPlayer_->Prepare();
  // The video's time runs ahead of the path's time by a fixed delay, which has to be added on
  // every seek.
  videoPlayer_->SetTime(CurrentPlaybackTime() + PathAnalysisManager::PATH_RECORDING_VIDEO_DELAY);
  if (currentPlaybackState_ == PlaybackState::Playing) videoPlayer_->Play();
  // A video opened while paused stays behind the placeholder until the user plays or drags.
  if (currentPlaybackState_ != PlaybackState::Paused) videoPlaceholder_->SetActive(false);
}

void PathAnalysisOverviewInterface::OnChangeViewTypeButtonPressed() {
  // The other states have no counterpart to change to, so the button does nothing in them.
  if (currentOverviewState_ == OverviewState::PlaybackVideo)
    SetOverviewState(OverviewState::PlaybackListings);
  else if (currentOverviewState_ == OverviewState::PlaybackListings)
    SetOverviewState(OverviewState::PlaybackVideo);
}

void PathAnalysisOverviewInterface::SetPathVideoIsMuted(bool isMuted) {
  pathVideoIsMuted_ = isMuted;
  // The icon shows what a press will do, so a muted video carries the unmute icon.
  muteImage_->SetSprite(isMuted ? unmuteIcon_ : muteIcon_);
  videoPlayer_->SetVolume(isMuted ? 0 : 1);
}

}  // namespace brindlow
