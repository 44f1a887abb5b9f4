#pragma once

#include "experiences/animation/AnimationViewModel.h"
#include "experiences/animation/IAnimatedModel.h"
#include "guides/objects/GuidesObject.h"

namespace brindlow {

class AnimationPreviewRow;

// A model, its first child, that a guide shows together with its animations. It has neither ghosts nor selection.
class AnimatedModel : public GuidesObject, public IAnimatedModel {
 public:
  void InitialiseFromData(int modelsIndex, int componentsIndex);
  void InitialiseAsNew(const std::string& name, int modelsIndex);  // in front of the user

  AnimationController* AnimExperienceManager() const { return controller_; }  // none until it has linked itself
  void SetAnimationExperienceManager(AnimationController& controller) override;
  void SetHideScenerySetting(bool hide);  // whether playing hides the scenery

  void SetActiveState(bool active) override;
  void SetMaterialState(bool onShowHidden);  // after the setting for hidden objects has changed
  void LoadAStep(engine::Guid stepId) override;
  void UnloadAStep(engine::Guid stepId) override;
  void SaveData(engine::Guid stepId) override { SavePose(stepId); }
  void Delete() override;

  // No caller yet.
  AnimationPreviewRow* LinkedPreviewRow() const { return linkedPreviewRow_; }

 protected:
  void OnDestroy() override;

 private:
  void Initialise();
  void PlayStateChanged(AnimationPlaybackMode mode);
  void RemoveAnimation();

  engine::Ref<AnimationController> controller_;
  engine::Ref<AnimationPreviewRow> linkedPreviewRow_;
};

}  // namespace brindlow
