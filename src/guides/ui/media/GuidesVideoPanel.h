#pragma once

#include <filesystem>
#include <string>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class Button;
class UiText;
class UiTexture;
class VideoPlayer;
}  // namespace engine

namespace brindlow {

// A video of a guide with its title and transport buttons. Its media item shows and places it.
class GuidesVideoPanel : public engine::Component {
  RECORD(GuidesVideoPanel);

 public:
  enum class PlayState { Paused, Playing, Rewinding, Fastforwarding };

  // Leaves it paused on an early frame. Throws std::runtime_error when the file can't be played.
  engine::Routine Initialise(std::filesystem::path file, std::string title);
  void Maximise() {}  // a panel in the room has one size

  void ChangePlayState(PlayState playState);
  void PlayVideo() { ChangePlayState(PlayState::Playing); }
  void PauseVideo() { ChangePlayState(PlayState::Paused); }
  void RewindVideo() { ChangePlayState(PlayState::Rewinding); }
  void FastForwardVideo() { ChangePlayState(PlayState::Fastforwarding); }
  void RestartVideo();

 protected:
  void OnEnable() override;
  void OnUpdate() override;
  void OnDisable() override { PauseVideo(); }

 private:
  void MarkButtons();

  engine::Ref<engine::VideoPlayer> videoPlayer_;
  engine::Ref<engine::SceneObject> frame_;  // hidden until the video is ready
  engine::Ref<engine::UiTexture> image_;
  engine::Ref<engine::UiText> titleText_;
  engine::Ref<engine::Button> playButton_, pauseButton_, rewindButton_, fastForwardButton_;
  float rewindSpeed_ = 0.05f;  // seconds of video for each frame
  PlayState playState_ = PlayState::Paused;
};

}  // namespace brindlow
