#pragma once

#include <memory>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class Slider;
class Sprite;
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

class AnimationController;
class ErrorPanelViewModel;
class IAnimationUI;
class ProgressPanelViewModel;

// An animated model in the overview: its name, how far it has played, and a button that plays and pauses it. Until the
// animation is ready, the progress of its load or its error stands in their place.
class AnimationPreviewRow : public engine::Component {
  RECORD(AnimationPreviewRow);

  void OnInstantiate(AnimationController& controller, IAnimationUI& panel);
  AnimationController* Controller() const;
  ProgressPanelViewModel* ProgressPanelVM() const;
  ErrorPanelViewModel* ErrorPanelVM() const;

  void OnRowButtonPressed();
  void OnQuickPlayPauseButtonPressed();

 private:
  void UpdateQuickButton();
  void UpdateProgress();
  void UpdateReadiness();

  engine::Ref<engine::SceneObject> content_, playPauseButtonContainer_;
  engine::Ref<engine::UiText> animationNameText_;
  engine::Ref<engine::UiImage> playPauseButtonImage_;
  std::shared_ptr<engine::Sprite> playSprite_, pauseSprite_;
  engine::Ref<engine::Slider> progressBar_;
  engine::Ref<ProgressPanelViewModel> blockingProgressPanel_;
  engine::Ref<ErrorPanelViewModel> blockingErrorPanel_;

  engine::Ref<AnimationController> controller_;
  engine::Ref<IAnimationUI> panel_;
};

}  // namespace brindlow
