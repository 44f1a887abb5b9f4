#pragma once

#include <filesystem>
#include <memory>

#include "engine/core/SceneObject.h"
#include "engine/media/VideoPlayer.h"
#include "media/playback/MediaControllerViewModel.h"

namespace engine {
class Sprite;
class UiImage;
class UiTexture;
}  // namespace engine

namespace brindlow {

class EnableOtherOnHover;

// Plays a video file, with a large start button and controls that show under the pointer. Switched off, it pauses.
class VideoPlaybackViewModel : public MediaControllerViewModel {
  RECORD(VideoPlaybackViewModel);

 public:
  using Requires = engine::Companions<engine::VideoPlayer>;
  enum class DisplayState { WaitingForInitialPlay, Playing, Paused, PlaybackComplete, None };

  engine::VideoPlayer& VideoPlayer() const { return *Owner().Get<engine::VideoPlayer>(); }
  DisplayState CurrentDisplayState() const { return currentDisplayState_; }

  void Show(std::filesystem::path fileName);  // its first picture, until the user starts it
  void Close() override;
  void Play() override;
  void Pause() override;
  void Restart();     // to the first picture, paused
  void RemoveFile();  // deletes the file that was shown last

  void OnInitialStartButtonPressed() { Play(); }
  void OnRestartButtonPressed() { Restart(); }
  void OnPlayPauseButtonPressed() { State() == MediaState::Playing ? Pause() : Play(); }

 protected:
  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  engine::Routine MonitorPlayback();
  void ShowPosition();
  void ShowFailure();
  void SetInterfaceState(DisplayState state);
  void ClearView();

  engine::Ref<engine::SceneObject> initialPlayOverlay_;
  engine::Ref<EnableOtherOnHover> playbackHoverMenu_;
  engine::Ref<engine::SceneObject> failureMessage_;
  engine::Ref<engine::UiTexture> rawImage_;
  engine::Vec2 renderTextureSize_{1280, 720};  // pixels, of the image's aspect ratio
  engine::Ref<engine::UiImage> playPauseButtonIconImage_;
  std::shared_ptr<engine::Sprite> playIcon_;
  std::shared_ptr<engine::Sprite> pauseIcon_;

  engine::RoutineHandle monitor_;
  DisplayState currentDisplayState_ = DisplayState::None;
};

}  // namespace brindlow
