/*
 * Loads a video and controls it through a single play state. Initialise waits until the player is
 * prepared or reports an error, and only then shows the frame. The transport methods go through
 * ChangePlayState, which plays or pauses the player and marks the matching button. Winding either
 * way keeps the player paused, while OnUpdate shifts its time.
 */
#include "guides/ui/media/GuidesVideoPanel.h"

#include <stdexcept>

#include "engine/data/Fields.h"
#include "engine/media/VideoPlayer.h"
#include "engine/ui/Button.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "guides/ui/media/FitMediaFrame.h"

using namespace engine;

namespace brindlow {

COMPONENT(GuidesVideoPanel, FIELD(videoPlayer_).Required(), FIELD(frame_).Required(), FIELD(image_).Required(),
          FIELD(titleText_).Required(), FIELD(playButton_).Required(), FIELD(pauseButton_).Required(),
          FIELD(rewindButton_).Required(), FIELD(fastForwardButton_).Required(), FIELD(rewindSpeed_), METHOD(PlayVideo),
          METHOD(PauseVideo), METHOD(RewindVideo), METHOD(FastForwardVideo), METHOD(RestartVideo))

namespace {

constexpr float kLeastWidth = 560;    // for the five buttons
constexpr double kPreviewTime = 0.1;  // many videos begin with a black frame

}  // namespace

Routine GuidesVideoPanel::Initialise(std::filesystem::path file, std::string title) {
  titleText_->SetText(std::move(title));
  videoPlayer_->SetFile(std::move(file));
  videoPlayer_->SetTime(kPreviewTime);
  videoPlayer_->Prepare();
  // Waiting for IsPrepared alone might not end for a file that can't be played.
  co_await Until([this] { return videoPlayer_->IsPrepared() || !videoPlayer_->Error().empty(); });
  if (!videoPlayer_->IsPrepared()) throw std::runtime_error(videoPlayer_->Error());

  // At the end of the video this brings the state and the marked button in line with the player.
  videoPlayer_->Ended.Add(this, &GuidesVideoPanel::PauseVideo);
  image_->SetTexture(videoPlayer_->Target());
  FitMediaFrame(*image_, Vec2(videoPlayer_->Size()), kLeastWidth);
  frame_->SetActive(true);
  MarkButtons();
}

// The player frees its decoder while it is hidden.
void GuidesVideoPanel::OnEnable() {
  // Before Initialise has set a file there is nothing to prepare.
  if (videoPlayer_->File().empty()) return;
  videoPlayer_->Prepare();
}

void GuidesVideoPanel::ChangePlayState(PlayState playState) {
  playState_ = playState;
  if (playState == PlayState::Playing)
    videoPlayer_->Play();
  else
    videoPlayer_->Pause();
  MarkButtons();
}

void GuidesVideoPanel::RestartVideo() {
  videoPlayer_->SetTime(0);
  PlayVideo();
}

void GuidesVideoPanel::MarkButtons() {
  const auto mark = [this](Button* button, PlayState state) {
    if (button) button->SetLook(playState_ == state ? ControlLook::Accent : ControlLook::Plain);
  };
  mark(pauseButton_, PlayState::Paused);
  mark(playButton_, PlayState::Playing);
  mark(rewindButton_, PlayState::Rewinding);
  mark(fastForwardButton_, PlayState::Fastforwarding);
}

// The player clamps the time to the video's length.
void GuidesVideoPanel::OnUpdate() {
  // The shift is made once a frame, so its pace follows the frame rate: 0.05 at 60 frames a second
  // winds 3 seconds of video each second.
  if (playState_ == PlayState::Rewinding) videoPlayer_->SetTime(videoPlayer_->Time() - rewindSpeed_);
  if (playState_ == PlayState::Fastforwarding) videoPlayer_->SetTime(videoPlayer_->Time() + rewindSpeed_);
}

}  // namespace brindlow
