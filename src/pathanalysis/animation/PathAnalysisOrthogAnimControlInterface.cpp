/*
 * Switches the playback page between the list of all animations and the controls of a single one.
 * Choosing a row goes to the manager, whose event comes back to
 * ComponentAnimationToControlSelected; that shows the single page and ties the progress bar to the
 * chosen animation. Leaving that page cuts the tie again.
 */
#include "pathanalysis/animation/PathAnalysisOrthogAnimControlInterface.h"

#include "engine/data/Fields.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"

namespace brindlow {

COMPONENT(PathAnalysisOrthogAnimControlInterface, BASE(OrthogonalAnimationDisplayManager),
          FIELD(listControlsPage_).Required(), FIELD(individualControlsPage_).Required(),
          FIELD(individualRowContainer_).Required(), FIELD(loopToggle_).Required(),
          FIELD(animationControlBar_).Required(), METHOD(SkipAllToStartButtonPressed),
          METHOD(SkipAllToEndButtonPressed), METHOD(PlayAllButtonPressed), METHOD(PauseAllButtonPressed),
          METHOD(SkipToStartButtonPressed), METHOD(SkipToEndButtonPressed), METHOD(PlayButtonPressed),
          METHOD(PauseButtonPressed), METHOD(LoopToggleValueChanged), METHOD(AnimationSliderValueChanged),
          METHOD(BackButtonPressed), METHOD(ExitButtonPressed))

void PathAnalysisOrthogAnimControlInterface::Initialise() {
  // manager_ doubles as the mark that this has run; a second pass would add the handler twice.
  if (manager_) return;
  manager_ = OrthogonalAnimationManager::Instance;
  manager_->CurrentOrthogonalAnimationControlTargetChanged.Add(
      this, &PathAnalysisOrthogAnimControlInterface::ComponentAnimationToControlSelected);
}

void PathAnalysisOrthogAnimControlInterface::DisplayAnimations() {
  listControlsPage_->SetActive(true);
  individualControlsPage_->SetActive(false);
  ShowAnimationRowList(OrthogonalAnimationDisplayRowType::AnimationControlRow);
}

void PathAnalysisOrthogAnimControlInterface::ComponentAnimationToControlSelected(
    OrthogonalAnimationComponent* component) {
  ClearAnimationRowList();
  ShowLabelRow(component);
  // The previous animation has to be let go before the reference is replaced, or it would keep
  // moving the bar alongside the new one.
  if (controlledComponent_) controlledComponent_->OnTimeElapsedUpdated.RemoveAll(this);
  controlledComponent_ = component;
  // Null only releases the old animation and clears the rows. Which page shows next is left to the
  // caller.
  if (!component) return;
  listControlsPage_->SetActive(false);
  individualControlsPage_->SetActive(true);
  PlaceLabelRow(*individualRowContainer_);
  // Set quietly, so that showing the stored value does not count as the user changing it.
  loopToggle_->SetOnQuietly(component->ShouldLoop());
  // Subscribed before UpdateSlider, so that a time sent out by that call already reaches the bar.
  component->OnTimeElapsedUpdated.Add(this, &PathAnalysisOrthogAnimControlInterface::SetSliderValue);
  component->UpdateSlider();
}

void PathAnalysisOrthogAnimControlInterface::SetSliderValue(float value) {
  animationControlBar_->SetValueQuietly(value);
}

void PathAnalysisOrthogAnimControlInterface::ClearComponents() {
  manager_->ClearComponent();
  ComponentAnimationToControlSelected(nullptr);
}

void PathAnalysisOrthogAnimControlInterface::BackButtonPressed() {
  ClearComponents();
  // Comes last because ClearComponents empties the row list, which this fills again.
  DisplayAnimations();
}

void PathAnalysisOrthogAnimControlInterface::ExitButtonPressed() {
  ClearComponents();
}

}  // namespace brindlow
