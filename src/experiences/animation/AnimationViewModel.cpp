/*
 * Plays an animation by keeping a mode and a frame number that a timer moves on. A command mainly
 * records the mode and tells the other users; MonitorPlayback acts on it at the next tick, and the
 * late update applies the pose that is due. ShowAnimationView has to succeed first: until then
 * ticks do nothing, though a mode that was accepted waits. Commands from the session are checked
 * for range and then take the same path as local ones.
 */
#include "experiences/animation/AnimationViewModel.h"

#include "engine/data/Fields.h"
#include "engine/physics/MeshCollider.h"
#include "experiences/animation/AnimationActions.h"
#include "model/MeshVisibility.h"
#include "model/tree/AssemblyManager.h"
#include "model/tree/MeshNodeViewModel.h"
#include "shell/ApplicationManager.h"
#include "shell/SessionState.h"

namespace brindlow {

using Mode = AnimationPlaybackMode;

COMPONENT(AnimationViewModel, FIELD(standardPlaybackFPS_))

namespace {

IAnimationActionListener* Others() {
  return SessionState::Publish(ApplicationManager::Instance().AnimationActionListener());
}

}  // namespace

void AnimationViewModel::OnWake() {
  // At 24 frames a second a tick comes every 1/48 s, about 21 ms. The rate is read once, here.
  CallEvery(0.5f / static_cast<float>(standardPlaybackFPS_), [this] { MonitorPlayback(); });
}

void AnimationViewModel::ShowAnimationView(std::vector<AnimationDefinition> definitions, engine::SceneObject& modelRoot,
                                           float unitScale) {
  assert(!definitions.empty());
  if (instanceId_ == kMainModel) AssemblyManager::Instance().Top();
  // Every definition is set up before a member is assigned, so one that throws leaves the earlier
  // model and definitions in place.
  for (AnimationDefinition& definition : definitions) definition.SetupAnimations(modelRoot, unitScale);
  modelRoot_ = &modelRoot;
  animationDefinitions_ = std::move(definitions);
  frameCount_ = AnimationDef()->Selected().FrameCount - 1;
  const auto colliders = modelRoot.GetAllBelow<engine::MeshCollider>(engine::Reach::InactiveToo);
  colliders_.assign(colliders.begin(), colliders.end());
  // Takes the new colliders to be on, so that a false on the next line counts as a change and
  // reaches them.
  collidersEnabled_ = true;
  SetCollidersEnabledState(!IsPlaying());  // a command that came before may have started playback
  SetPlaybackReady(true);
}

const AnimationDefinition* AnimationViewModel::AnimationDef() const {
  return animationDefinitions_.empty() ? nullptr : &animationDefinitions_[definitionIndex_];
}

std::string AnimationViewModel::CurrentFramesetName() const {
  return AnimationDef() ? AnimationDef()->Selected().Name : std::string();
}

// Commands --------------------------------------------------------------------------------------------

void AnimationViewModel::Command(Mode mode) {
  // Play on the last frame, say 47 of 47, starts from 0, so the end test below no longer holds.
  // With a loop, Step wraps round instead.
  if (mode == Mode::Play && frame_ == frameCount_ && !IsPlaying() && !loopEnabled_) GoToFrame(0);
  const bool isAtEnd = ((mode == Mode::Play || mode == Mode::FastForward) && frame_ == frameCount_) ||
                       ((mode == Mode::Rewind || mode == Mode::FastRewind) && frame_ == 0);
  // A repeated mode is neither announced nor sent. Next and Previous aren't tested for an end
  // here: their step fails there and the tick returns to None.
  if (mode == mode_ || (isAtEnd && !loopEnabled_)) return;
  if (mode != Mode::Pause) SetCollidersEnabledState(false);
  SetMode(mode);
  NotifyCommand();
}

void AnimationViewModel::SetLoopEnabled(bool isEnabled) {
  if (std::exchange(loopEnabled_, isEnabled) != isEnabled) AnimationLoopEnabledChanged(isEnabled);
  NotifyCommand();
}

void AnimationViewModel::NotifyCommand() const {
  if (auto* others = Others()) others->PlayAnimation(instanceId_, static_cast<int>(mode_), frame_, loopEnabled_);
}

void AnimationViewModel::RemoveAnimation() const {
  if (auto* others = Others()) others->RemoveAnimation(instanceId_);
}

void AnimationViewModel::NetworkedPlaybackCommand(int command, int frame, bool loop) {
  if (!AnimationDef() || frame < 0 || frame > frameCount_) return;
  SetFrame(frame);
  // The loop goes first, because Command uses it to decide whether a mode is allowed at an end.
  if (loop != loopEnabled_) SetLoopEnabled(loop);
  // None comes, for example, when the loop is switched while nothing plays: the frame and loop are
  // taken and the mode stays.
  if (command <= static_cast<int>(Mode::None) || command > static_cast<int>(Mode::End)) return;
  Command(static_cast<Mode>(command));
  if (command != static_cast<int>(Mode::Pause)) return;
  dueFrame_ = frame;  // pauses on the very frame that the presenter shows
  ApplyDueFrame();
  SetCollidersEnabledState(true);
}

// Selection -------------------------------------------------------------------------------------------

void AnimationViewModel::NetworkedChangeAnimationCommand(int definition, int frameset) {
  // The frameset number counts only within the current definition; another definition starts at
  // frameset 0.
  if (definition == definitionIndex_)
    ChangeSelectedAnimationFrameset(frameset);
  else
    ChangeSelectedAnimationDefinition(definition);
}

void AnimationViewModel::ChangeSelectedAnimationFrameset(int index) {
  if (!modelRoot_ || index == framesetIndex_ || index < 0 || index >= AnimationDef()->FramesetCount) return;
  // A pose that is due belongs to the old frameset, so it is applied before the index changes.
  ApplyDueFrame();
  SetPlaybackReady(false);
  Beginning();
  Pause();
  framesetIndex_ = index;
  AnimationDefinition& definition = animationDefinitions_[definitionIndex_];
  definition.ResetFramesetAnimation(*modelRoot_, index);
  frameCount_ = definition.Selected().FrameCount - 1;
  SetFrame(definition.GetFramesetFrameNumber());
  FinishSelection();
}

void AnimationViewModel::ChangeSelectedAnimationDefinition(int index) {
  if (!modelRoot_ || index < 0 || std::cmp_greater_equal(index, animationDefinitions_.size())) return;
  SetPlaybackReady(false);
  // The due frame was meant for the old definition; left in place, the late update would play it
  // on the new one.
  dueFrame_.reset();
  animationDefinitions_[definitionIndex_].ResetAnimation(*modelRoot_);
  if (instanceId_ == kMainModel) AssemblyManager::Instance().Top();
  definitionIndex_ = index;
  framesetIndex_ = 0;
  frameCount_ = AnimationDef()->Selected().FrameCount - 1;
  // The position is kept where it fits: frame 40 becomes 29 when the new last index is 29.
  SetFrame(std::min(frame_, frameCount_));
  FinishSelection();
}

void AnimationViewModel::FinishSelection() {
  SetPlaybackReady(true);
  if (auto* others = Others()) others->ChangeAnimation(instanceId_, definitionIndex_, framesetIndex_);
  AnimationFramesetChanged(framesetIndex_);
}

// The tick --------------------------------------------------------------------------------------------

void AnimationViewModel::MonitorPlayback() {
  if (!AnimationDef()) return;
  switch (mode_) {
    case Mode::Play:
    case Mode::Rewind:
      // The flag halves the rate: the first tick sets it and returns, the second finds it set,
      // clears it and steps.
      if (!std::exchange(hasSkippedTick_, true)) return;
      [[fallthrough]];
    case Mode::FastForward:
    case Mode::FastRewind:
      hasSkippedTick_ = false;
      if (!Step(mode_ == Mode::Play || mode_ == Mode::FastForward ? 1 : -1)) Stop();
      return;
    case Mode::Next:
    case Mode::Previous:
      Step(mode_ == Mode::Next ? 1 : -1);
      return Stop();
    case Mode::Beginning:
    case Mode::End:
      GoToFrame(mode_ == Mode::End ? frameCount_ : 0);
      return Stop();
    case Mode::Pause:
      return SetCollidersEnabledState(true);
    case Mode::None:
      return;
  }
}

bool AnimationViewModel::Step(int by) {
  const int frame = frame_ + by;
  const bool isBeyond = frame < 0 || frame > frameCount_;
  if (isBeyond && !loopEnabled_) return false;
  // With a last index of 47, a step on from 47 lands on 0, and a step back from 0 lands on 47.
  GoToFrame(!isBeyond ? frame : by > 0 ? 0 : frameCount_);
  return true;
}

void AnimationViewModel::GoToFrame(int frame) {
  dueFrame_ = frame;
  SetFrame(frame);
}

void AnimationViewModel::ApplyDueFrame() {
  if (const std::optional<int> frame = std::exchange(dueFrame_, std::nullopt); frame && modelRoot_)
    animationDefinitions_[definitionIndex_].PlayFrameset(*modelRoot_, *frame);
}

void AnimationViewModel::Stop() {
  // The last pose is in place before the colliders return, and listeners hear of None after both.
  ApplyDueFrame();
  SetCollidersEnabledState(true);
  SetMode(Mode::None);
}

void AnimationViewModel::SetFrame(int frame) {
  if (std::exchange(frame_, frame) != frame) AnimationFrameChanged();
}

void AnimationViewModel::SetMode(Mode mode) {
  if (std::exchange(mode_, mode) != mode) AnimationPlaybackModeChanged(mode);
}

void AnimationViewModel::SetPlaybackReady(bool isReady) {
  if (std::exchange(playbackReady_, isReady) != isReady) AnimationPlaybackReadyStateChanged(isReady);
}

void AnimationViewModel::SetCollidersEnabledState(bool isEnabled) {
  if (std::exchange(collidersEnabled_, isEnabled) == isEnabled) return;
  for (engine::MeshCollider* collider : colliders_)
    if (collider) MeshVisibility::Set(collider->Owner(), MeshVisibility::Animation, !isEnabled);
  // A backstop is kept only while the colliders are off, and only if the model has a mesh node to
  // take the bounds from.
  const auto* node = modelRoot_ && !isEnabled ? modelRoot_->GetBelow<MeshNodeViewModel>() : nullptr;
  if (node)
    backstop_.emplace(node->Owner(), node->RendererBounds());
  else
    backstop_.reset();
}

}  // namespace brindlow
