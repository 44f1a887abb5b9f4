/*
 * Begin gives a file to the player, whose PrepareCompleted event later puts the picture on the sky
 * material. The transport methods end in the player's play, pause, speed and seek calls, while
 * OnUpdate copies its time and frame back to the panel. Rewinding is a repeating routine held in
 * rewind_; Play, Pause and Scrub stop it, so that it doesn't go on pulling the frame back.
 * isScrubbing_ decides whether the bar follows the player or the player follows the bar.
 */
#include "experiences/panoramas/PanoramicVideoManager.h"

#include <chrono>

#include "engine/data/Fields.h"
#include "engine/media/VideoPlayer.h"
#include "engine/render/Material.h"
#include "engine/ui/Slider.h"
#include "engine/ui/UiText.h"
#include "experiences/panoramas/PanoramicManager.h"
#include "ui/panels/BasePanelBehaviour.h"
#include "ui/panels/PanelPlacement.h"

namespace brindlow {

COMPONENT(PanoramicVideoManager, FIELD(panoramicVideoPlayer_).Required(),
          FIELD(videoPlaybackPanelBehaviour_).Required(), FIELD(videoName_).Required(), FIELD(currentFrame_).Required(),
          FIELD(lastFrame_).Required(), FIELD(scrubbingBar_).Required(), METHOD(Play), METHOD(Pause), METHOD(Forward),
          METHOD(DoubleSpeedForward), METHOD(Rewind), METHOD(DoubleSpeedRewind), METHOD(StepBack), METHOD(StepForward),
          METHOD(FirstFrame), METHOD(LastFrame), METHOD(StartScrubbing), METHOD(StopScrubbing), METHOD(Scrub))

std::string PanoramicVideoManager::TimeText(double seconds) {
  // Rounding before the split keeps the seconds below 60: 119.7 becomes 120 and reads "02:00", not
  // "01:60". Minutes don't roll over into hours, so 3725 seconds read "62:05".
  const auto rounded = std::chrono::round<std::chrono::seconds>(std::chrono::duration<double>(seconds));
  return fmt::format("{:02}:{:02}", rounded.count() / 60, rounded.count() % 60);
}

void PanoramicVideoManager::OnWake() {
  videoPlaybackMaterial_ = std::make_shared<engine::Material>("Skybox/Panoramic", "Panoramic video");
  panoramicVideoPlayer_->PrepareCompleted.Add(this, &PanoramicVideoManager::OnPrepared);
  panoramicVideoPlayer_->ErrorReceived.Add(this, [this](std::string fault) {
    Close();
    PanoramicManager::ShowError(fmt::format("The video {} can't be played:\n{}", videoName_->Text(), fault));
  });
}

void PanoramicVideoManager::OnDestroy() {
  if (videoPlaybackPanelBehaviour_) videoPlaybackPanelBehaviour_->DestroyPanel();
}

void PanoramicVideoManager::Begin(const std::filesystem::path& file) {
  videoName_->SetText(file.stem());
  videoPlaybackMaterial_->SetMainColor({0, 0, 0, 1});  // nothing of an earlier video shows meanwhile
  panoramicVideoPlayer_->SetFile(file);
  // OnPrepared sets the length again, once the player has prepared the file.
  SetVideoLength();
  PlayAt(1);
}

void PanoramicVideoManager::OnPrepared() {
  videoPlaybackMaterial_->SetMainTexture(panoramicVideoPlayer_->Target());
  videoPlaybackMaterial_->SetMainColor({1, 1, 1, 1});
  SetVideoLength();
}

void PanoramicVideoManager::SetVideoLength() {
  lastFrame_->SetText(TimeText(panoramicVideoPlayer_->Length()));
  scrubbingBar_->SetLimits(0, static_cast<float>(panoramicVideoPlayer_->FrameCount()));
}

void PanoramicVideoManager::ShowPanel() {
  // After a fault the panel stays closed: the error handler has already closed it and shown the
  // message.
  if (!panoramicVideoPlayer_->Error().empty()) return;
  videoPlaybackPanelBehaviour_->InitialisePanel();
  SetOpeningPlace(*videoPlaybackPanelBehaviour_, kBelowView);
  videoPlaybackPanelBehaviour_->SetPanelIsAvailable(true);
  videoPlaybackPanelBehaviour_->ShowPanel();
}

void PanoramicVideoManager::Close() {
  Pause();
  // Without this, a panel closed in the middle of a drag would leave isScrubbing_ set, and the bar
  // would no longer follow the player.
  StopScrubbing();
  videoPlaybackPanelBehaviour_->ClosePanel();
}

void PanoramicVideoManager::OnUpdate() {
  if (!videoPlaybackPanelBehaviour_ || !videoPlaybackPanelBehaviour_->Owner().IsActive()) return;
  currentFrame_->SetText(TimeText(panoramicVideoPlayer_->Time()));
  // While the user holds the bar it is left alone, or it would jump back to the player's frame.
  if (!isScrubbing_) scrubbingBar_->SetValueQuietly(static_cast<float>(panoramicVideoPlayer_->Frame()));
}

// Transport -------------------------------------------------------------------------------------------

void PanoramicVideoManager::Play() {
  rewind_.Stop();
  panoramicVideoPlayer_->Play();
}

void PanoramicVideoManager::Pause() {
  rewind_.Stop();
  panoramicVideoPlayer_->Pause();
}

void PanoramicVideoManager::PlayAt(float speed) {
  panoramicVideoPlayer_->SetSpeed(speed);
  Play();
}

void PanoramicVideoManager::RewindAt(int speed) {
  Pause();
  const double stepsPerSecond = panoramicVideoPlayer_->FrameRate() * speed;
  // At 25 frames per second and speed 2 this seeks every 0.02 seconds. With a frame rate of 0 the
  // video is just paused, which also avoids a division by zero.
  if (stepsPerSecond > 0) rewind_ = CallEvery(static_cast<float>(1 / stepsPerSecond), [this] { RewindStep(); });
}

void PanoramicVideoManager::RewindStep() {
  constexpr int64_t kSnapsToStartFrom = 9;
  const int64_t frame = panoramicVideoPlayer_->Frame() - 1;
  // The last frames are skipped: from frame 11 it goes to 10, but from 10 straight to 0, where the
  // routine ends.
  panoramicVideoPlayer_->SetFrame(frame > kSnapsToStartFrom ? frame : 0);
  if (frame <= kSnapsToStartFrom) rewind_.Stop();
}

void PanoramicVideoManager::StepBack() {
  if (panoramicVideoPlayer_->Frame() < 1) return;
  Pause();
  // The frame is read again after the pause, so the step starts from where the video stopped.
  panoramicVideoPlayer_->SetFrame(panoramicVideoPlayer_->Frame() - 1);
}

void PanoramicVideoManager::StepForward() {
  Pause();
  panoramicVideoPlayer_->StepForward();
}

void PanoramicVideoManager::FirstFrame() {
  Pause();
  panoramicVideoPlayer_->SetTime(0);
}

void PanoramicVideoManager::LastFrame() {
  Pause();
  panoramicVideoPlayer_->SetTime(panoramicVideoPlayer_->Length());
}

// The press has already moved the slider.
void PanoramicVideoManager::StartScrubbing() {
  isScrubbing_ = true;
  // The flag has to be set first, since Scrub ignores calls without it. This seeks to the pressed
  // place before any drag.
  Scrub(scrubbingBar_->Value());
}

void PanoramicVideoManager::Scrub(float frame) {
  if (!isScrubbing_) return;
  rewind_.Stop();
  panoramicVideoPlayer_->SetFrame(static_cast<int64_t>(frame));
}

}  // namespace brindlow
