#pragma once

#include "collaboration/channels/FeatureChannel.h"
#include "experiences/animation/AnimationActions.h"

namespace brindlow {

// Carries the choice of an animation and its playback, for which the action id is the playback command.
class NetworkedAnimationBehaviour : public FeatureChannel<IAnimationActionListener, IAnimationActionHandler> {
 public:
  NetworkedAnimationBehaviour() : FeatureChannel(NetworkedActionType::Animation) {}

  void PlayAnimation(int instanceId, int command, int frameNumber, bool loop) override;
  void ChangeAnimation(int instanceId, int definitionIndex, int framesetIndex) override;
  void RemoveAnimation(int instanceId) override;

  void PerformIntBoolAction(int instance, int command, int frame, bool loop) override;
  void PerformIntIntAction(int instance, int actionId, int definition, int animation) override;
  void SetActionHandler(IAnimationActionHandler* handler) override { Bind(handler); }

 protected:
  void OnWake() override;
  engine::Task<> LoadState(StateReader& reader) override;
};

}  // namespace brindlow
