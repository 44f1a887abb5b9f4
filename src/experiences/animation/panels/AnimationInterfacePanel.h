/*
 * Offers one panel for all the animated models, used through IAnimationUI. Callers add and remove
 * controllers, while the button handlers send one mode to the rows or go back to the overview.
 * Initialise has to be called before the rest, because it sets the manager and empties the list of
 * rows.
 */
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "experiences/animation/AnimationViewModel.h"
#include "experiences/animation/panels/IAnimationUI.h"

namespace engine {
class Template;
class UiText;
}  // namespace engine

namespace brindlow {

class AnimationInterfacePanelBehaviour;
class SingleAnimationControlPanel;

// The animations panel: an overview with a row for each animated model, and the controls of the row that was opened.
class AnimationInterfacePanel : public engine::Component, public IAnimationUI {
  RECORD(AnimationInterfacePanel);

  void Initialise(AnimationManager& manager) override;
  void AnimationRowSelected(AnimationController& controller) override;
  // False, with an error in the log, when the controller has a row already.
  bool AddAnimationExperienceManager(AnimationController& controller) override;
  AnimationPreviewRow* GetPreviewRowForAnimExp(const AnimationController& controller) const override;
  // True while other rows remain, false when the panel is left empty.
  bool RemoveAnimationExperienceManager(AnimationController& controller) override;
  void SetAllToBeginning() final { CommandAll(AnimationPlaybackMode::Beginning); }
  void PauseAll() final { CommandAll(AnimationPlaybackMode::Pause); }

  void OnPlayAllButtonPressed() { CommandAll(AnimationPlaybackMode::Play); }
  void OnPauseAllButtonPressed() { PauseAll(); }
  void OnSetAllToBeginningButtonPressed() { SetAllToBeginning(); }
  void OnBackButtonPressed() { SetInterfaceState(InterfaceState::Overview); }

  void SetTitleText(std::string text);
  void SetPanelIsShowing(bool isShowing);
  virtual void DestroyPanel();  // when the floating panel ends

 private:
  // NoAnimations follows the removal of the last row, and the next row added ends it.
  enum class InterfaceState { Overview, SingleAnimationControl, NoAnimations };
  void SetInterfaceState(InterfaceState state);
  void InControlStatusChangedHandler(bool isInControl);
  void CommandAll(AnimationPlaybackMode mode);  // a model whose row is hidden isn't played

  std::shared_ptr<engine::Template> rowTemplate_;
  engine::Ref<engine::SceneObject> animationPreviewRowParent_, controlAllButtonsContainer_;
  engine::Ref<AnimationInterfacePanelBehaviour> panelBehaviour_;
  engine::Ref<engine::UiText> titleText_;
  engine::Ref<engine::SceneObject> backButton_, animationsOverviewPanel_;
  engine::Ref<SingleAnimationControlPanel> singleAnimationControlPanel_;

  // Null until Initialise, which DestroyPanel allows for.
  engine::Ref<AnimationManager> animationManager_;
  // In the order of adding. The panel doesn't keep rows alive, so an entry can be null.
  std::vector<engine::Ref<AnimationPreviewRow>> rows_;
  InterfaceState currentInterfaceState_ = InterfaceState::NoAnimations;
};

}  // namespace brindlow
