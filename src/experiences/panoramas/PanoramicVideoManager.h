#pragma once

#include <filesystem>
#include <memory>
#include <string>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class Material;
class Slider;
class UiText;
class VideoPlayer;
}  // namespace engine

namespace brindlow {

class BasePanelBehaviour;

// Plays a 360° video into a sky material, and drives the panel with its transport.
class PanoramicVideoManager : public engine::Component {
  RECORD(PanoramicVideoManager);

  // "02:05"
  static std::string TimeText(double seconds);

  const std::shared_ptr<engine::Material>& VideoPlaybackMaterial() const { return videoPlaybackMaterial_; }
  void Begin(const std::filesystem::path& file);
  void ShowPanel();
  void Close();  // pauses, and closes the panel

  void Play();  // at the speed that was chosen last
  void Pause();
  void Forward() { PlayAt(1); }
  void DoubleSpeedForward() { PlayAt(2); }
  // Decoders don't run backwards: these seek one frame back at a time.
  void Rewind() { RewindAt(1); }
  void DoubleSpeedRewind() { RewindAt(2); }
  void StepBack();
  void StepForward();
  void FirstFrame();
  void LastFrame();
  void StartScrubbing();
  void StopScrubbing() { isScrubbing_ = false; }
  void Scrub(float frame);  // only while scrubbing

 protected:
  void OnWake() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  void OnPrepared();
  void SetVideoLength();
  void PlayAt(float speed);
  void RewindAt(int speed);
  void RewindStep();

  engine::Ref<engine::VideoPlayer> panoramicVideoPlayer_;
  engine::Ref<BasePanelBehaviour> videoPlaybackPanelBehaviour_;
  engine::Ref<engine::UiText> videoName_, currentFrame_, lastFrame_;
  engine::Ref<engine::Slider> scrubbingBar_;  // its value is a frame number

  std::shared_ptr<engine::Material> videoPlaybackMaterial_;
  engine::RoutineHandle rewind_;
  bool isScrubbing_ = false;
};

}  // namespace brindlow
