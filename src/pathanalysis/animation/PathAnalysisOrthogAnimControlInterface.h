/*
 * Passes the playback page's buttons, toggle and slider on to OrthogonalAnimationManager. The
 * handlers with All in their names act on all animations, the rest on the one chosen from the
 * list. Initialise has to run first, since the handlers use manager_ without a check.
 */
#pragma once

#include "pathanalysis/animation/OrthogonalAnimationDisplayManager.h"

namespace engine {
class Slider;
class Toggle;
}  // namespace engine

namespace brindlow {

// The page that plays the animations during a recording: all together, or one with its loop toggle and progress bar.
class PathAnalysisOrthogAnimControlInterface : public OrthogonalAnimationDisplayManager {
  RECORD(PathAnalysisOrthogAnimControlInterface);

 public:
  void Initialise();  // once
  void DisplayAnimations();

  void SkipAllToStartButtonPressed() { manager_->AllAnimationsToStart(); }
  void SkipAllToEndButtonPressed() { manager_->AllAnimationsToEnd(); }
  void PlayAllButtonPressed() { manager_->PlayAllAnimations(); }
  void PauseAllButtonPressed() { manager_->PauseAllAnimations(); }
  void SkipToStartButtonPressed() { manager_->CurrentAnimationToStart(); }
  void SkipToEndButtonPressed() { manager_->CurrentAnimationToEnd(); }
  void PlayButtonPressed() { manager_->PlayCurrentAnimation(); }
  void PauseButtonPressed() { manager_->PauseCurrentAnimation(); }
  void LoopToggleValueChanged(bool shouldLoop) { manager_->CurrentAnimationLoopToggled(shouldLoop); }
  // Meant for the user's own dragging. SetSliderValue writes the running time quietly, so that
  // playback does not make the animation seek to where it already is.
  void AnimationSliderValueChanged(float value) { manager_->CurrentAnimationSkipToSpecifiedTime(value); }
  void BackButtonPressed();
  void ExitButtonPressed();

 private:
  // Called by the manager's event with the chosen animation, and directly with null when the
  // choice is given up.
  void ComponentAnimationToControlSelected(OrthogonalAnimationComponent* component);
  void SetSliderValue(float value);
  void ClearComponents();

  // Set in the scene.
  engine::Ref<engine::SceneObject> listControlsPage_, individualControlsPage_, individualRowContainer_;
  engine::Ref<engine::Toggle> loopToggle_;
  engine::Ref<engine::Slider> animationControlBar_;

  // The animation whose time events move the bar, kept so that the handler can be removed from it
  // when the choice changes.
  engine::Ref<OrthogonalAnimationComponent> controlledComponent_;
};

}  // namespace brindlow
