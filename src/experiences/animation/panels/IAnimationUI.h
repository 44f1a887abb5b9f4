#pragma once

namespace brindlow {

class AnimationController;
class AnimationManager;
class AnimationPreviewRow;

// An animations panel, as the manager and the controllers see it.
class IAnimationUI {
 public:
  virtual ~IAnimationUI() = default;
  virtual void Initialise(AnimationManager& manager) = 0;
  virtual void AnimationRowSelected(AnimationController& controller) = 0;
  virtual bool AddAnimationExperienceManager(AnimationController& controller) = 0;  // false when it has a row already
  virtual AnimationPreviewRow* GetPreviewRowForAnimExp(const AnimationController& controller) const = 0;
  virtual bool RemoveAnimationExperienceManager(AnimationController& controller) = 0;  // whether any rows remain
  virtual void SetAllToBeginning() = 0;
  virtual void PauseAll() = 0;
};

}  // namespace brindlow
