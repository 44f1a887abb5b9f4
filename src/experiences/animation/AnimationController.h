#pragma once

#include <memory>
#include <string>
#include <vector>

#include "experiences/animation/AnimationViewModel.h"

namespace brindlow {

class AnimationPreviewRow;
class CADFile;
class Experience;
class IAnimationUI;

// The animations of one model instance: loads their packages, and ties the view model that plays them to a row of
// the animations panel. Made by AnimationManager. Playback and its events are those of AnimationVM().
class AnimationController : public engine::Component {
  RECORD(AnimationController);
  using Experiences = std::vector<std::shared_ptr<Experience>>;

  void Initialise(IAnimationUI& panel);
  void LoadAnimationExperiences(int instanceId, engine::SceneObject& modelRoot, std::shared_ptr<CADFile> file,
                                Experiences experiences);
  void DestroyExperience();  // with its row and its object

  AnimationViewModel& AnimationVM() const { return *animationViewModel_; }
  engine::SceneObject* ModelRoot() const { return modelRoot_; }
  std::string ModelDisplayName() const;

 private:
  engine::Routine MonitorLoad(Experiences experiences);
  engine::Routine SetGuidesAnimatedModel();
  void ShowErrorMessage(const std::string& message) const;

  engine::Ref<AnimationViewModel> animationViewModel_;
  engine::Ref<IAnimationUI> animationUI_;
  engine::Ref<AnimationPreviewRow> linkedPreviewRow_;
  engine::Ref<engine::SceneObject> modelRoot_;
  std::shared_ptr<CADFile> cadFile_;
};

}  // namespace brindlow
