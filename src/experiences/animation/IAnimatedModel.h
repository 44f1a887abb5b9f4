#pragma once

namespace brindlow {

class AnimationController;

// In a running guide: the component at or above an animated model that wants to know its controller.
class IAnimatedModel {
 public:
  virtual ~IAnimatedModel() = default;
  virtual void SetAnimationExperienceManager(AnimationController& controller) = 0;
};

}  // namespace brindlow
