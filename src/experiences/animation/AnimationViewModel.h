#pragma once

#include <optional>
#include <vector>

#include "engine/core/Event.h"
#include "experiences/animation/AnimationDefinition.h"
#include "ui/space/ModelBackstop.h"

namespace engine {
class MeshCollider;
}

namespace brindlow {

// The numbers travel in sessions. Previous, Next, Beginning and End take one tick, and leave None.
enum class AnimationPlaybackMode { None, FastRewind, Rewind, Previous, Pause, Next, Play, FastForward, Beginning, End };

// Plays the animations of one model instance. A tick comes twice a frame of the animation: fast modes step on each,
// Play and Rewind on every second. The model's colliders are off while it moves. The presenter's commands are shared.
class AnimationViewModel : public engine::Component {
  RECORD(AnimationViewModel);
  static constexpr int kMainModel = -1;  // as an instance id

  // Raised only when the value changes.
  engine::Event<> AnimationFrameChanged;
  engine::Event<AnimationPlaybackMode> AnimationPlaybackModeChanged;
  engine::Event<bool> AnimationPlaybackReadyStateChanged, AnimationLoopEnabledChanged;
  engine::Event<int> AnimationFramesetChanged;  // also for another definition

  void SetInstanceId(int instanceId) { instanceId_ = instanceId; }
  // Applies no frame. Throws DataError, and stays unready, when a definition can't be played on this model.
  void ShowAnimationView(std::vector<AnimationDefinition> definitions, engine::SceneObject& modelRoot, float unitScale);

  bool PlaybackReady() const { return playbackReady_; }
  int CurrentFrame() const { return frame_; }
  int FrameCount() const { return frameCount_; }  // the index of the last frame
  AnimationPlaybackMode CurrentPlaybackMode() const { return mode_; }
  bool IsPlaying() const { return mode_ != AnimationPlaybackMode::None && mode_ != AnimationPlaybackMode::Pause; }
  bool LoopEnabled() const { return loopEnabled_; }
  const AnimationDefinition* AnimationDef() const;  // none before ShowAnimationView
  int CurrentFramesetIndex() const { return framesetIndex_; }
  std::string CurrentFramesetName() const;

  // The step happens on the next tick. Without a loop, playback can't go on beyond either end; Play begins again there.
  void Beginning() { Command(AnimationPlaybackMode::Beginning); }
  void FastRewind() { Command(AnimationPlaybackMode::FastRewind); }
  void Rewind() { Command(AnimationPlaybackMode::Rewind); }
  void Pause() { Command(AnimationPlaybackMode::Pause); }
  void NextFrame() { Command(AnimationPlaybackMode::Next); }
  void Play() { Command(AnimationPlaybackMode::Play); }
  void FastForward() { Command(AnimationPlaybackMode::FastForward); }
  void End() { Command(AnimationPlaybackMode::End); }
  void Command(AnimationPlaybackMode mode);
  void SetLoopEnabled(bool isEnabled);

  // These four ignore numbers that the animation doesn't have.
  void ChangeSelectedAnimationFrameset(int index);
  void ChangeSelectedAnimationDefinition(int index);
  void NetworkedPlaybackCommand(int command, int frame, bool loop);
  void NetworkedChangeAnimationCommand(int definition, int frameset);

  void RemoveAnimation() const;  // tells the other users that it is gone

  // No caller yet.
  void PreviousFrame() { Command(AnimationPlaybackMode::Previous); }

 protected:
  void OnWake() override;
  void OnDestroy() override { SetCollidersEnabledState(true); }  // the model may stay
  void OnLateUpdate() override { ApplyDueFrame(); }

 private:
  void MonitorPlayback();
  bool Step(int by);  // false at an end without a loop
  void GoToFrame(int frame);
  void ApplyDueFrame();
  void Stop();
  void SetFrame(int frame);
  void SetMode(AnimationPlaybackMode mode);
  void SetPlaybackReady(bool isReady);
  void SetCollidersEnabledState(bool isEnabled);
  void NotifyCommand() const;
  void FinishSelection();

  int standardPlaybackFPS_ = 24;

  int instanceId_ = kMainModel;
  engine::Ref<engine::SceneObject> modelRoot_;
  std::vector<AnimationDefinition> animationDefinitions_;
  std::vector<engine::Ref<engine::MeshCollider>> colliders_;
  std::optional<ModelBackstop> backstop_;  // while they are off
  int definitionIndex_ = 0, framesetIndex_ = 0;
  int frame_ = 0, frameCount_ = 0;
  std::optional<int> dueFrame_;  // a slow frame has several ticks: only the last one's pose is applied
  AnimationPlaybackMode mode_ = AnimationPlaybackMode::None;
  bool hasSkippedTick_ = false;
  bool loopEnabled_ = false;
  bool collidersEnabled_ = true;
  bool playbackReady_ = false;
};

}  // namespace brindlow
