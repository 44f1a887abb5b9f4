/*
 * Plays a file through the VideoPlayer on the same object and shows the overlay, menu and icon
 * that suit the moment. Show gives the player a file and a target and waits for the user; Play
 * starts a routine that runs the player, moves the slider and ends in PlaybackComplete. MediaState
 * in the base rules the buttons and DisplayState rules the view, so a change of one usually needs
 * the other. The routine is stopped before another method changes them, lest it act on the old
 * state.
 */
#include "media/playback/VideoPlaybackViewModel.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/render/Texture.h"
#include "engine/ui/UiImage.h"
#include "ui/widgets/EnableOtherOnHover.h"

using namespace engine;

namespace brindlow {

COMPONENT(VideoPlaybackViewModel, BASE(MediaControllerViewModel), FIELD(initialPlayOverlay_).Required(),
          FIELD(playbackHoverMenu_).Required(), FIELD(failureMessage_).Required(), FIELD(rawImage_).Required(),
          FIELD(renderTextureSize_), FIELD(playPauseButtonIconImage_).Required(), FIELD(playIcon_), FIELD(pauseIcon_),
          METHOD(OnInitialStartButtonPressed), METHOD(OnRestartButtonPressed), METHOD(OnPlayPauseButtonPressed))

void VideoPlaybackViewModel::OnWake() {
  VideoPlayer().ErrorReceived.Add(this, [this](const std::string&) { ShowFailure(); });
}

// The player frees its decoder while it is switched off, and keeps its place.
void VideoPlaybackViewModel::OnEnable() {
  // Covers a Show that came while the object was off and so couldn't prepare the player itself.
  if (currentDisplayState_ == DisplayState::WaitingForInitialPlay) VideoPlayer().Prepare();
}

void VideoPlaybackViewModel::OnDisable() {
  // The menu is tested because Pause uses it, and it may be destroyed before this object is.
  if (State() == MediaState::Playing && playbackHoverMenu_) Pause();
}

void VideoPlaybackViewModel::Show(std::filesystem::path fileName) {
  monitor_.Stop();
  engine::VideoPlayer& player = VideoPlayer();
  player.SetFile(std::move(fileName));
  player.SetSkipOnDrop(true);
  player.SetTarget(Texture::Target("Video", renderTextureSize_));
  rawImage_->SetTexture(player.Target());
  if (IsActiveAndEnabled()) player.Prepare();
  failureMessage_->SetActive(false);
  // Must precede the base's Show, which switches the object on: OnEnable prepares the player only
  // in this state.
  SetInterfaceState(DisplayState::WaitingForInitialPlay);
  MediaControllerViewModel::Show();
}

void VideoPlaybackViewModel::Close() {
  MediaControllerViewModel::Close();
  ClearView();
}

void VideoPlaybackViewModel::ClearView() {
  VideoPlayer().ClearTarget();
}

void VideoPlaybackViewModel::Play() {
  monitor_.Stop();
  MediaControllerViewModel::Play();
  SetInterfaceState(DisplayState::Playing);
  monitor_ = StartRoutine(MonitorPlayback());
}

void VideoPlaybackViewModel::Pause() {
  monitor_.Stop();
  MediaControllerViewModel::Pause();
  VideoPlayer().Pause();
  ShowPosition();
  SetInterfaceState(DisplayState::Paused);
}

void VideoPlaybackViewModel::Restart() {
  monitor_.Stop();
  MediaControllerViewModel::Stop();
  VideoPlayer().Pause();
  VideoPlayer().SetTime(0);
  VideoPlayer().Prepare();
  SetSlider(0);
  // The view is Paused though the media state is Stopped: the menu stays up, and its play button
  // starts from time 0.
  SetInterfaceState(DisplayState::Paused);
}

void VideoPlaybackViewModel::RemoveFile() {
  const std::filesystem::path& file = VideoPlayer().File();
  std::error_code error;
  // A file that is already gone is passed over in silence.
  if (std::filesystem::is_regular_file(file, error) && !std::filesystem::remove(file, error))
    Log::Warning("[Video] {} can't be deleted: {}", file.string(), error.message());
}

Routine VideoPlaybackViewModel::MonitorPlayback() {
  VideoPlayer().Play();
  // Without this wait the loop could find a player that isn't playing yet and end at once as if
  // the video were complete.
  co_await Until([this] { return VideoPlayer().IsPrepared(); });
  while (VideoPlayer().IsPlaying()) {
    ShowPosition();
    co_await NextFrame();
  }
  if (State() != MediaState::Playing) co_return;
  ShowPosition();
  MediaControllerViewModel::Stop();
  SetInterfaceState(DisplayState::PlaybackComplete);
}

void VideoPlaybackViewModel::ShowPosition() {
  const auto count = static_cast<float>(VideoPlayer().FrameCount());
  // Frame 150 of 600 gives 0.25. A count of 0 gives 0 rather than a division by zero.
  SetSlider(count > 0 ? static_cast<float>(VideoPlayer().Frame()) / count : 0);
}

void VideoPlaybackViewModel::ShowFailure() {
  monitor_.Stop();
  MediaControllerViewModel::Stop();
  SetInterfaceState(DisplayState::None);
  ClearView();
  failureMessage_->SetActive(true);
}

void VideoPlaybackViewModel::SetInterfaceState(DisplayState state) {
  const bool isPaused = state == DisplayState::Paused, isPlaying = state == DisplayState::Playing;
  initialPlayOverlay_->SetActive(state == DisplayState::WaitingForInitialPlay ||
                                 state == DisplayState::PlaybackComplete);
  playbackHoverMenu_->Owner().SetActive(isPlaying || isPaused);
  playbackHoverMenu_->SetMuteHoverOverResponse(isPaused);
  // With the hover response muted, the controls have to be switched on here to stay in view while
  // paused.
  if (isPaused) playbackHoverMenu_->SetManagedObjectsStates(true);
  playPauseButtonIconImage_->SetSprite(isPlaying ? pauseIcon_ : playIcon_);
  currentDisplayState_ = state;
}

}  // namespace brindlow
