/*
 * Declares the component that carries a path video from capture to upload and fetches stored ones
 * again. The properties describe the next or current video and are set from outside as well as by
 * the class, while the private members track the running capture, what was hidden for a playback
 * video, and the uploads. An upload is independent of the current capture, so a new recording can
 * begin while earlier videos are still being sent.
 */
#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "layoutmodel/paths/PathAnalysisDefinition.h"
#include "shell/Property.h"
#include "web/Arrival.h"

namespace engine {
class Camera;
}

namespace brindlow {

class BasePanelBehaviour;
class PathAnalysisManager;
class PathAnalysisPanel;
class PathDisplay;
class PathDisplayManager;
class PathRecordingManager;
class VideoCaptureManager;

// The videos of path recordings: capture, upload and download.
class PathAnalysisVideos : public engine::Component {
 public:
  using Definition = std::shared_ptr<PathAnalysisDefinition>;

  void Initialise(PathAnalysisManager& manager, PathRecordingManager& recordings, PathDisplayManager& displays);

  // During a recording, or with `postRecordingVideo` of the overview's playback.
  void StartRecordingVideoCapture(bool postRecordingVideo);
  void EnablePostRecordingVideoSetup();  // hides panels and paths, and moves the real components with the playback
  void DisablePostRecordingVideoSetup();
  void CancelPostRecordingVideo();
  void SetVideoFilePath(std::filesystem::path file);
  void SetPostRecordingVideoFilePath(std::filesystem::path file);
  void DestroyCurrentVideoCaptureManager();  // also deletes its file
  // Null when nothing is captured, and also once AttachCapturedVideo has handed the capture to an
  // upload.
  VideoCaptureManager* CurrentVideoCaptureManager() const { return currentVideoCaptureManager_; }
  // Stays true until each upload has either succeeded or failed.
  bool IsUploadingVideos() const { return !uploadingVideos_.empty(); }
  static std::filesystem::path GetFilePathForPathVideo(const PathVideo& video);
  static engine::Task<Arrival> DownloadPathVideo(std::shared_ptr<PathVideo> video);

  // Switched on by EnablePostRecordingVideoSetup, and off by cancelling or by a capture error.
  PROPERTY(bool, CaptureVideoNextRecording)
  PROPERTY(bool, IsCapturingPostRecordingVideo)  // until that video is kept or discarded
  PROPERTY(bool, CaptureAudioInVideoRecordings, true)
  PROPERTY(PathVideoType, NextRecordingVideoType)
  PROPERTY(std::filesystem::path, CurrentVideoRecordingFilePath)
  PROPERTY(engine::Ref<engine::Camera>, CurrentAlternativeViewCamera)

  bool IsRecordingPlayback() const { return currentlyRecordingPostRecordingVideo_; }
  bool IsUploading(const std::shared_ptr<PathVideo>& video) const {
    // Compares pointers, so a copy of the same video is not recognised.
    return std::ranges::count(uploadingVideos_, video) > 0;
  }
  void AttachCapturedVideo(const Definition& definition);  // and uploads it

  // No caller yet.
  bool TransitioningValueBeforeRecordingVideo() const {
    // Gives false as well when no value is being kept.
    return transitioningValueBeforeRecordingVideo_.value_or(false);
  }

 private:
  engine::Camera* VideoCamera(bool postRecordingVideo) const;
  void SuspendRoomTransition();
  void RestoreRoomTransition();
  engine::Routine MonitorVideoRecording(engine::Ref<VideoCaptureManager> capture);
  engine::Routine UpdateBlockingPanelProgress();
  engine::Routine UploadVideo(Definition definition, std::shared_ptr<PathVideo> video, std::filesystem::path file,
                              engine::Ref<VideoCaptureManager> capture);

  engine::Ref<PathAnalysisManager> manager_;
  engine::Ref<PathAnalysisPanel> pathPanel_;
  engine::Ref<PathRecordingManager> recordingManager_;
  engine::Ref<PathDisplayManager> displayManager_;
  engine::Ref<VideoCaptureManager> currentVideoCaptureManager_;
  std::optional<bool> transitioningValueBeforeRecordingVideo_;  // while a capture keeps room transition off
  // True only while playback is being filmed. IsCapturingPostRecordingVideo lasts longer, because
  // it stays set after the file has arrived.
  bool currentlyRecordingPostRecordingVideo_ = false;
  std::vector<engine::Ref<BasePanelBehaviour>> panelsMinimisedForPostRecordingVideo_;
  // Holds only displays whose path was visible before. An entry can become null if its display is
  // destroyed.
  std::vector<engine::Ref<PathDisplay>> pathDisplaysHiddenForPostRecordingVideo_;
  std::vector<std::shared_ptr<PathVideo>> uploadingVideos_;
};

}  // namespace brindlow
