/*
 * Keeps one row for each controller and switches between the overview, the controls of a single
 * animation and an empty state. Rows report a press through AnimationRowSelected, and
 * SetInterfaceState is the one place that shows and hides the views. Initialise comes first: it
 * links the manager and the floating panel and starts with no rows. Removing a controller also
 * closes its single view, so that view doesn't keep a controller that is gone.
 */
#include "experiences/animation/panels/AnimationInterfacePanel.h"

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/scene/Template.h"
#include "engine/ui/UiText.h"
#include "experiences/animation/AnimationManager.h"
#include "experiences/animation/panels/AnimationInterfacePanelBehaviour.h"
#include "experiences/animation/panels/AnimationPreviewRow.h"
#include "experiences/animation/panels/SingleAnimationControlPanel.h"
#include "shell/SceneObjectExtensions.h"

namespace brindlow {

COMPONENT(AnimationInterfacePanel, FIELD(rowTemplate_).Required(), FIELD(animationPreviewRowParent_).Required(),
          FIELD(controlAllButtonsContainer_).Required(), FIELD(panelBehaviour_).Required(),
          FIELD(titleText_).Required(), FIELD(backButton_).Required(), FIELD(animationsOverviewPanel_).Required(),
          FIELD(singleAnimationControlPanel_).Required(), METHOD(OnPlayAllButtonPressed),
          METHOD(OnPauseAllButtonPressed), METHOD(OnSetAllToBeginningButtonPressed), METHOD(OnBackButtonPressed),
          METHOD(SetPanelIsShowing))

void AnimationInterfacePanel::Initialise(AnimationManager& manager) {
  panelBehaviour_->InitialisePanel();
  // The call is virtual, so a derived panel's own DestroyPanel runs when the floating panel ends.
  panelBehaviour_->PanelDestroyed.Set(this, [this] { DestroyPanel(); });
  animationManager_ = &manager;
  rows_.clear();
  TransformExtensions::RemoveContents(animationPreviewRowParent_);
  manager.InControlStatusChanged.Add(this, &AnimationInterfacePanel::InControlStatusChangedHandler);
  // The event tells only of later calls to SetActiveState, so the present status is applied by
  // hand.
  InControlStatusChangedHandler(manager.IsInControl());
  SetInterfaceState(InterfaceState::Overview);
}

void AnimationInterfacePanel::DestroyPanel() {
  if (animationManager_) animationManager_->InControlStatusChanged.RemoveAll(this);
}

void AnimationInterfacePanel::InControlStatusChangedHandler(bool isInControl) {
  controlAllButtonsContainer_->SetActive(isInControl);
}

void AnimationInterfacePanel::SetPanelIsShowing(bool isShowing) {
  panelBehaviour_->SetPanelIsShowing(isShowing);
}

// Rows ------------------------------------------------------------------------------------------------

AnimationPreviewRow* AnimationInterfacePanel::GetPreviewRowForAnimExp(const AnimationController& controller) const {
  // An entry becomes null when its row is destroyed, so it is tested before use.
  for (AnimationPreviewRow* row : rows_)
    if (row && row->Controller() == &controller) return row;
  return nullptr;
}

bool AnimationInterfacePanel::AddAnimationExperienceManager(AnimationController& controller) {
  if (GetPreviewRowForAnimExp(controller)) {
    engine::Log::Error("AnimationInterfacePanel already has a preview row for animExp = {}", controller.Owner().Name());
    return false;
  }
  auto* row = rowTemplate_->Make(animationPreviewRowParent_)->Get<AnimationPreviewRow>();
  row->OnInstantiate(controller, *this);
  rows_.emplace_back(row);
  // Only the empty state gives way to the overview; a single view that is open stays open.
  if (currentInterfaceState_ == InterfaceState::NoAnimations) SetInterfaceState(InterfaceState::Overview);
  return true;
}

bool AnimationInterfacePanel::RemoveAnimationExperienceManager(AnimationController& controller) {
  // The open view lets go of the controller before its row is destroyed.
  if (singleAnimationControlPanel_->CurrentAnimationExperience() == &controller) {
    singleAnimationControlPanel_->UnlinkCurrentAnimation();
    SetInterfaceState(InterfaceState::Overview);
  }
  if (AnimationPreviewRow* row = GetPreviewRowForAnimExp(controller))
    Owner().World().DestroyNow(&row->Owner());
  else
    engine::Log::Error("AnimationInterfacePanel has no preview row for animExp = {}", controller.Owner().Name());
  // The destroyed row's reference is null by now, and this drops it. The result is false once no
  // row is left.
  std::erase_if(rows_, [](const auto& row) { return !row; });
  if (rows_.empty()) SetInterfaceState(InterfaceState::NoAnimations);
  return !rows_.empty();
}

void AnimationInterfacePanel::CommandAll(AnimationPlaybackMode mode) {
  // Goes through a copy, because a command raises events, and a handler that adds or removes a row
  // would upset a loop over rows_ itself.
  for (const engine::Ref<AnimationPreviewRow>& row : std::vector(rows_)) {
    // Only Play passes over hidden rows; Pause and Beginning reach them too.
    const bool isLeftOut = mode == AnimationPlaybackMode::Play && row && !row->Owner().IsActive();
    if (row && row->Controller() && !isLeftOut) row->Controller()->AnimationVM().Command(mode);
  }
}

// Views -----------------------------------------------------------------------------------------------

void AnimationInterfacePanel::AnimationRowSelected(AnimationController& controller) {
  // The controller is set before the state, since SetInterfaceState takes the title from it.
  singleAnimationControlPanel_->DisplayAnimation(controller);
  SetInterfaceState(InterfaceState::SingleAnimationControl);
}

void AnimationInterfacePanel::SetInterfaceState(InterfaceState state) {
  currentInterfaceState_ = state;
  const bool isSingle = state == InterfaceState::SingleAnimationControl;
  animationsOverviewPanel_->SetActive(state == InterfaceState::Overview);
  singleAnimationControlPanel_->Owner().SetActive(isSingle);
  backButton_->SetActive(isSingle);
  // This state needs a current controller, as the pointer is used without a test.
  if (isSingle)
    SetTitleText(singleAnimationControlPanel_->CurrentAnimationExperience()->ModelDisplayName());
  else
    SetTitleText(state == InterfaceState::Overview ? "Animations" : "No Animations");
}

void AnimationInterfacePanel::SetTitleText(std::string text) {
  titleText_->SetText(std::move(text));
}

}  // namespace brindlow
