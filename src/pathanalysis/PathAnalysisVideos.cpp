/*
 * Captures videos of path recordings or of their playback, adds them to a path definition and
 * uploads them. One capture is current at a time, and its file lasts no longer than the capture
 * itself. When the file is ready, an event stores its path; AttachCapturedVideo then takes the
 * capture over and starts the upload, while a monitoring routine deals with progress and errors.
 * For a playback video, EnablePostRecordingVideoSetup has to run before
 * StartRecordingVideoCapture, because it discards the current capture and sets the flag that the
 * progress routine depends on. Room transition may be switched off during a capture, and its
 * earlier value is kept for restoring.
 */
#include "pathanalysis/PathAnalysisVideos.h"

#include "engine/core/Log.h"
#include "engine/core/Tasks.h"
#include "engine/core/World.h"
#include "engine/data/File.h"
#include "engine/render/Camera.h"
#include "media/capture/MediaCaptureManager.h"
#include "pathanalysis/display/PathDisplay.h"
#include "pathanalysis/display/PathDisplayManager.h"
#include "pathanalysis/display/UserPathGhostVisuals.h"
#include "pathanalysis/PathAnalysisManager.h"
#include "pathanalysis/recording/PathRecordingManager.h"
#include "pathanalysis/ui/PathAnalysisOverviewInterface.h"
#include "pathanalysis/ui/PathAnalysisPanel.h"
#include "scenes/transition/TransitionInterfaceManager.h"
#include "shell/DisplayText.h"
#include "shell/Managers.h"
#include "ui/messages/ErrorPanelViewModel.h"
#include "ui/messages/ProgressPanelViewModel.h"
#include "ui/panels/PanelsManager.h"
#include "web/cache/FileCacheManager.h"
#include "web/ConnectToSave.h"
#include "web/WebClientManager.h"

namespace brindlow {

namespace {

// The instance is tested because DisablePostRecordingVideoSetup also comes through here while the
// scene is closing.
void ShowMenu(bool isShown) {
  if (!InteractionMenuManager::Instance) return;
  InteractionMenuManager::Instance->SetInteractionMenuActiveState(isShown);
  InteractionMenuManager::Instance->SetPanelsDisplayActiveState(isShown);
}

// Head view videos are left out, since they share one default name and should not influence the
// choice for external views.
std::string NextExternalViewName(const std::vector<std::shared_ptr<PathVideo>>& videos) {
  std::vector<std::string> names;
  for (const std::shared_ptr<PathVideo>& video : videos)
    if (video->Name != PathAnalysisManager::DEFAULT_PATH_VIDEO_HEAD_VIEW_NAME) names.push_back(video->Name);
  return VantorHelpers::GetNextAvailableName(PathAnalysisManager::DEFAULT_PATH_VIDEO_EXTERNAL_VIEW_NAME, names);
}

// Reads the file, then destroys the capture, which also deletes the file.
engine::Task<Reply<engine::Guid>> Upload(std::shared_ptr<PathVideo> video, std::filesystem::path file,
                                         engine::Ref<VideoCaptureManager> capture) {
  const auto read = [file] {
    const std::string content = engine::ReadFile(file);
    return std::make_shared<const engine::Bytes>(content.begin(), content.end());
  };
  // A failed read must not leave this coroutine as an exception: the capture still has to be
  // destroyed, and the caller needs the text in reply.Error to report the failure.
  Reply<engine::Guid> reply;
  try {
    video->VideoBytes = co_await engine::StartJob(read);
  } catch (const std::exception& failure) {
    reply.Error = failure.what();
  }
  // The content is in memory by now, or reading has failed, so the file is no longer needed. The
  // capture may have been destroyed with the layout during the read, hence the test.
  if (capture) capture->Owner().World().Destroy(&capture->Owner());
  if (!video->VideoBytes) co_return reply;
  // The lambda shares ownership of the bytes, so they outlive any reset of the video's own
  // pointer. It runs as a job because Result() waits for the reply. A reason from ConnectToSave
  // means there is no connection, and an empty reason is replaced by a readable one.
  const auto send = [bytes = video->VideoBytes]() -> Reply<engine::Guid> {
    if (const std::optional<std::string> reason = ConnectToSave())
      return {{}, reason->empty() ? "you are not signed in." : *reason};
    return WebClientManager::Instance()->ExportNonProcMediaAsync(*bytes, "PathAnalysisVideo").Result();
  };
  reply = co_await engine::StartJob(send);
  // Frees the memory whether the upload worked or not.
  video->VideoBytes.reset();
  co_return reply;
}

}  // namespace

// Must run before a capture is started, since MonitorVideoRecording uses the manager and the panel
// without testing them.
void PathAnalysisVideos::Initialise(PathAnalysisManager& manager, PathRecordingManager& recordings,
                                    PathDisplayManager& displays) {
  manager_ = &manager;
  pathPanel_ = manager.Panel();
  recordingManager_ = &recordings;
  displayManager_ = &displays;
}

// Capturing -----------------------------------------------------------------------------------------------

void PathAnalysisVideos::StartRecordingVideoCapture(bool postRecordingVideo) {
  // This also restores the room transition. SuspendRoomTransition below therefore remembers the
  // real setting and not the value forced by an earlier capture.
  DestroyCurrentVideoCaptureManager();
  const double maximumTime = postRecordingVideo ? pathPanel_->OverviewPage()->PathDuration()
                                                : PathAnalysisManager::MAXIMUM_PATH_VIDEO_RECORDING_TIME;
  // A live recording of the user's own view leaves room transition as it is; external views and
  // playback switch it off.
  if (postRecordingVideo || NextRecordingVideoType() == PathVideoType::ExternalView) SuspendRoomTransition();
  currentVideoCaptureManager_ =
      MediaCaptureManager::Instance->RecordVideo(maximumTime, PathAnalysisManager::PATH_VIDEO_RECORDING_TIMEOUT_TIME,
                                                 CaptureAudioInVideoRecordings(), VideoCamera(postRecordingVideo));
  // Both handlers store the file, but the one for playback also ends the special setup and shows
  // the overview again.
  currentVideoCaptureManager_->OnVideoRecordedWithFilename.Add(
      this,
      postRecordingVideo ? &PathAnalysisVideos::SetPostRecordingVideoFilePath : &PathAnalysisVideos::SetVideoFilePath);
  if (postRecordingVideo) StartRoutine(UpdateBlockingPanelProgress());
  StartRoutine(MonitorVideoRecording(currentVideoCaptureManager_));
}

// None for the user's own view.
engine::Camera* PathAnalysisVideos::VideoCamera(bool postRecordingVideo) const {
  // The external view takes precedence, for playback too. Otherwise playback uses the head camera
  // of a ghost, and if several displays have one, the last of them wins.
  if (NextRecordingVideoType() == PathVideoType::ExternalView) return CurrentAlternativeViewCamera();
  engine::Camera* camera = nullptr;
  if (postRecordingVideo)
    for (const PathDisplay* display : displayManager_->ActivePathDisplays())
      if (display->UserGhostVisuals()) camera = display->UserGhostVisuals()->HeadCamera();
  return camera;
}

// The stored value also marks that there is something to restore. Suspending twice without
// restoring in between could replace the user's setting with the overridden one.
void PathAnalysisVideos::SuspendRoomTransition() {
  TransitionInterfaceManager* transition = TransitionInterfaceManager::Instance;
  if (!transition) return;
  transitioningValueBeforeRecordingVideo_ = transition->TransitioningActive();
  transition->OnTransitionModeChangedOverride(false);
}

// The exchange empties the stored value, so repeated calls do nothing. That matters because
// storing a live video's file, destroying a capture and ending the playback setup all call this.
void PathAnalysisVideos::RestoreRoomTransition() {
  const std::optional<bool> wasOn = std::exchange(transitioningValueBeforeRecordingVideo_, {});
  if (wasOn && TransitionInterfaceManager::Instance)
    TransitionInterfaceManager::Instance->OnTransitionModeChangedOverride(*wasOn);
}

engine::Routine PathAnalysisVideos::MonitorVideoRecording(engine::Ref<VideoCaptureManager> capture) {
  // The state is held apart from the capture, which may be destroyed while this routine waits; the
  // loops read only the state.
  const auto state = capture->SharedState();
  while (state->isRecording && state->progress < 1) co_await engine::NextFrame();
  // Progress has reached 1 but the capture is still busy, so filming is over and the file is being
  // finished. The panel is shown for that wait only.
  if (state->isRecording && CaptureVideoNextRecording()) {
    pathPanel_->ProgressPanel()->ShowProgress("Processing video...", nullptr, true);
    pathPanel_->ProgressPanel()->SetProgress(0);
  }
  while (state->isRecording) co_await engine::NextFrame();
  pathPanel_->ProgressPanel()->SetProgress(1);

  // An error counts only if this capture is still the current one. A capture that has been
  // replaced, or handed over to an upload, must not disturb its successor.
  if (capture && capture == currentVideoCaptureManager_ && !state->errorMessage.empty()) {
    if (currentlyRecordingPostRecordingVideo_) CancelPostRecordingVideo();
    DestroyCurrentVideoCaptureManager();
    SetCaptureVideoNextRecording(false);  // without a video the recording has no time limit
    pathPanel_->ErrorPanel()->ShowError("Recording Error", state->errorMessage);
  }
  // Reached after success and failure alike. If the video ends before the path recording does, for
  // instance at its time limit, the panel moves on to the completed recording.
  if (manager_->IsRecordingInProgress())
    pathPanel_->DisplayRecordingCompletedInterface(recordingManager_->CurrentGroup());
}

void PathAnalysisVideos::SetVideoFilePath(std::filesystem::path file) {
  SetCurrentVideoRecordingFilePath(std::move(file));
  RestoreRoomTransition();
}

void PathAnalysisVideos::DestroyCurrentVideoCaptureManager() {
  RestoreRoomTransition();
  SetCurrentVideoRecordingFilePath({});
  // The member is cleared before the capture is destroyed, and the handlers are removed so that a
  // file reported late cannot be stored again. Restoring the transition and clearing the path
  // happen even without a capture.
  VideoCaptureManager* capture = std::exchange(currentVideoCaptureManager_, nullptr);
  if (!capture) return;
  capture->OnVideoRecordedWithFilename.RemoveAll(this);
  Owner().World().Destroy(&capture->Owner());
}

// A video of the playback ---------------------------------------------------------------------------------

void PathAnalysisVideos::EnablePostRecordingVideoSetup() {
  // A capture that has not been attached yet is lost here together with its file.
  DestroyCurrentVideoCaptureManager();
  ShowMenu(false);
  panelsMinimisedForPostRecordingVideo_ = PanelsManager::Instance->MinimiseAvailablePanels({pathPanel_});
  pathPanel_->SetCurrentlyRecordingVideoBlockingPanelActive(true);
  pathPanel_->SetCurrentlyRecordingVideoBlockingPanelProgress(0);
  pathPanel_->DisplayPathAnalysisOverview(pathPanel_->OverviewPage()->CurrentPathAnalysisDefinition(), true);
  currentlyRecordingPostRecordingVideo_ = true;
  SetCaptureVideoNextRecording(true);
  SetIsCapturingPostRecordingVideo(true);

  // Displays with a visible path are noted before it is hidden. DisablePostRecordingVideoSetup
  // shows just those paths again, so a path that was already hidden stays hidden.
  for (PathDisplay* display : displayManager_->ActivePathDisplays()) {
    if (display->NeedsParentConstraintInPostRecordingVideo()) display->AttachParentConstraint();
    if (display->PathVisualsVisible()) pathDisplaysHiddenForPostRecordingVideo_.emplace_back(display);
    display->SetPathVisualsVisibility(false, true);
    display->SetVisibility(false);
  }
}

engine::Routine PathAnalysisVideos::UpdateBlockingPanelProgress() {
  pathPanel_->SetCurrentlyRecordingVideoBlockingPanelDuration(pathPanel_->OverviewPage()->PathDuration());
  // Ends on the next frame after DisablePostRecordingVideoSetup clears the flag.
  while (currentlyRecordingPostRecordingVideo_) {
    pathPanel_->SetCurrentlyRecordingVideoBlockingPanelProgress(pathPanel_->OverviewPage()->PathProgress());
    co_await engine::NextFrame();
  }
}

// Also called when the layout's scene closes. Panel and displays may be destroyed by then.
void PathAnalysisVideos::DisablePostRecordingVideoSetup() {
  if (currentVideoCaptureManager_) currentVideoCaptureManager_->StopRecordingVideo();
  currentlyRecordingPostRecordingVideo_ = false;
  ShowMenu(true);
  // Emptying the lists as they are read makes a second call harmless: it finds no panels or paths
  // left to bring back.
  const auto minimised = std::exchange(panelsMinimisedForPostRecordingVideo_, {});
  if (PanelsManager::Instance) PanelsManager::Instance->ShowSelectedPanels(minimised);
  if (pathPanel_) pathPanel_->SetCurrentlyRecordingVideoBlockingPanelActive(false);
  RestoreRoomTransition();

  for (PathDisplay* display : std::exchange(pathDisplaysHiddenForPostRecordingVideo_, {}))
    if (display) display->SetPathVisualsVisibility(true, true);
  if (!displayManager_) return;
  for (PathDisplay* display : displayManager_->ActivePathDisplays()) {
    if (!display) continue;
    display->DetachParentConstraint();
    display->SetVisibility(true);
  }
}

void PathAnalysisVideos::CancelPostRecordingVideo() {
  // Both properties are cleared before the capture is stopped. If stopping still delivers a file,
  // SetPostRecordingVideoFilePath sees that the video was cancelled and ignores it.
  SetCaptureVideoNextRecording(false);
  SetIsCapturingPostRecordingVideo(false);
  DisablePostRecordingVideoSetup();
  DestroyCurrentVideoCaptureManager();
  // Display it again as a stored recording, without the question whether to keep it.
  if (const Definition shown = pathPanel_->OverviewPage()->CurrentPathAnalysisDefinition())
    pathPanel_->DisplayPathAnalysisOverview(shown, false);
}

void PathAnalysisVideos::SetPostRecordingVideoFilePath(std::filesystem::path file) {
  if (!IsCapturingPostRecordingVideo()) return;
  // The setup ends here, but capture and path are kept, because AttachCapturedVideo needs both if
  // the video is kept.
  SetCurrentVideoRecordingFilePath(std::move(file));
  DisablePostRecordingVideoSetup();
  PathAnalysisOverviewInterface& overview = *pathPanel_->OverviewPage();
  pathPanel_->DisplayPathAnalysisOverview(overview.CurrentPathAnalysisDefinition(), true);
  overview.VideoOptionsButton()->SetActive(false);
  overview.VideoSelectionButtonContainer()->SetActive(false);
}

// The platform --------------------------------------------------------------------------------------------

void PathAnalysisVideos::AttachCapturedVideo(const Definition& definition) {
  const std::filesystem::path file = CurrentVideoRecordingFilePath();
  // Without a finished file the definition gets no video, and whatever is left of the capture is
  // removed.
  if (!currentVideoCaptureManager_ || file.empty()) return DestroyCurrentVideoCaptureManager();
  // Taking the capture out of the member protects the file: a new recording calls
  // DestroyCurrentVideoCaptureManager, which would otherwise delete it before the upload has read
  // it.
  const engine::Ref<VideoCaptureManager> capture = std::exchange(currentVideoCaptureManager_, nullptr);
  SetCurrentVideoRecordingFilePath({});

  auto& videos = definition->PathVideos ? *definition->PathVideos : definition->PathVideos.emplace();
  const auto video = std::make_shared<PathVideo>();
  // The type is read now and not when the capture began, so NextRecordingVideoType and the
  // alternative camera must not change in between.
  video->Type = NextRecordingVideoType();
  video->VideoResolution = {capture->RecordingWidth(), capture->RecordingHeight()};
  const bool isExternal = video->Type == PathVideoType::ExternalView;
  video->Name = isExternal ? NextExternalViewName(videos) : PathAnalysisManager::DEFAULT_PATH_VIDEO_HEAD_VIEW_NAME;
  if (isExternal && CurrentAlternativeViewCamera())
    video->ExternalViewPosition = CurrentAlternativeViewCamera()->Owner().Position();
  // The video joins the definition before it has been uploaded. Until then its PathVideoGUID is
  // not set, and IsUploading tells such a video apart.
  videos.push_back(video);
  capture->Owner().SetParent(&Owner());  // so that it is destroyed with the layout at the latest
  StartRoutine(UploadVideo(definition, video, file, capture));
}

engine::Routine PathAnalysisVideos::UploadVideo(Definition definition, std::shared_ptr<PathVideo> video,
                                                std::filesystem::path file, engine::Ref<VideoCaptureManager> capture) {
  uploadingVideos_.push_back(video);
  const Reply<engine::Guid> reply = co_await Upload(video, file, capture);
  std::erase(uploadingVideos_, video);
  // Success needs both a result and an empty error text.
  if (reply && reply.Error.empty()) {
    video->PathVideoGUID = *reply.Result;
    co_return;
  }
  // A failed video is taken out of the definition again, so that no entry without a stored file
  // remains. The shared pointer keeps the definition alive until then, even if the overview has
  // moved on.
  std::erase(*definition->PathVideos, video);
  InteractionMenuManager::Instance->ErrorDisplayInterface()->ShowError(
      "Video Upload Error", "Error occurred while trying to upload video: " + reply.Error);
}

// The name is built from the GUID alone, so it is meaningful only once the upload has set it.
std::filesystem::path PathAnalysisVideos::GetFilePathForPathVideo(const PathVideo& video) {
  return Managers::Get<FileCacheManager>()->CachePath() /
         (video.PathVideoGUID.ToText() + PathAnalysisManager::PATH_VIDEO_FILE_SUFFIX);
}

engine::Task<Arrival> PathAnalysisVideos::DownloadPathVideo(std::shared_ptr<PathVideo> video) {
  const std::filesystem::path file = GetFilePathForPathVideo(*video);
  co_return co_await WebClientManager::Instance()->DownloadNonProcMediaAsync(video->PathVideoGUID, file, nullptr);
}

}  // namespace brindlow
