// How the presenter's animation commands travel in a session. `instanceId` is a layout component's, or -1 for the
// main model; `command` is an AnimationPlaybackMode.
#pragma once

namespace brindlow {

// Follows the presenter; implemented by AnimationManager.
class IAnimationActionHandler {
 public:
  virtual ~IAnimationActionHandler() = default;
  virtual void SetActiveState(bool isActive) = 0;  // whether this user controls playback
  virtual void NetworkedCommand(int instanceId, int command, int frameNumber, bool loop) = 0;
  virtual void ChangeAnimation(int instanceId, int definitionIndex, int framesetIndex) = 0;
};

// Tells the other users: ApplicationManager::AnimationActionListener, none outside a session.
class IAnimationActionListener {
 public:
  virtual ~IAnimationActionListener() = default;
  virtual void SetActionHandler(IAnimationActionHandler* handler) = 0;
  virtual void PlayAnimation(int instanceId, int command, int frameNumber, bool loop) = 0;
  virtual void ChangeAnimation(int instanceId, int definitionIndex, int framesetIndex) = 0;
  virtual void RemoveAnimation(int instanceId) = 0;
};

}  // namespace brindlow
