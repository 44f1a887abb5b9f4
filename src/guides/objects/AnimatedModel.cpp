/*
 * Ties an animated model in the scene to its record, its animation controller and the current
 * step. Both ways of initialising get the record first, because name, thumbnail and settings are
 * reached through the data manager. Loading a step sets the visibility and then the pose;
 * unloading saves before it hides. Changes of visibility go through SetActiveState, which keeps
 * the list of visible models, the panels, the playback and the mesh nodes in agreement.
 */
#include "guides/objects/AnimatedModel.h"

#include "experiences/animation/AnimationController.h"
#include "experiences/animation/panels/AnimationPreviewRow.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesSettings.h"
#include "guides/objects/AnimationSceneryManager.h"
#include "guides/objects/GuideModelsManager.h"
#include "guides/ui/GuidesAnimationInterfacePanel.h"
#include "guides/ui/GuidesUI.h"
#include "guides/ui/StepPanel.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "model/tree/MeshNodeViewModel.h"

namespace brindlow {

void AnimatedModel::InitialiseFromData(int modelsIndex, int componentsIndex) {
  InitialiseAs(GuideObjectType::AnimatedModel, *Owner().Child(0));
  // Must come before GetName and Initialise, which ask the data manager about this model.
  DataManager().PairWithData(*this, modelsIndex, componentsIndex);
  name_ = DataManager().GetName(*this);
  Initialise();
  // A model from a file waits hidden until LoadAStep shows it, whereas a new one is visible at
  // once.
  SetActiveState(false);
}

void AnimatedModel::InitialiseAsNew(const std::string& name, int modelsIndex) {
  InitialiseAs(GuideObjectType::AnimatedModel, *Owner().Child(0));
  DataManager().CreateNewAnimatedModelData(*this, modelsIndex);
  SetName(name);
  Initialise();
  PlaceInFrontOfUser(ViewingDistance(Bounds()));
  SetActiveState(true);
}

void AnimatedModel::Initialise() {
  thumbnail_ = DataManager().GetSprite(*this);
  GetMaxTreeLevel(*activeTransform_);
  compInstance_ = ComponentInstance::EnsureComponentInstance(*activeTransform_, *activeTransform_);
  StartMonitoringSteps();
  GuidesSettings::Instance->OnShowHiddenChanged.Add(this, &AnimatedModel::SetMaterialState);
}

void AnimatedModel::Delete() {
  RemoveAnimation();
  GuidesObject::Delete();
}

void AnimatedModel::OnDestroy() {
  // Repeated here for a model that is destroyed without Delete; otherwise its handler would stay
  // with the controller.
  RemoveAnimation();
  GuidesObject::OnDestroy();
}

// Its animation ---------------------------------------------------------------------------------------

void AnimatedModel::SetAnimationExperienceManager(AnimationController& controller) {
  // Linking the same controller again does nothing, so the handler isn't added twice. Without a
  // record there is no link, as PlayStateChanged needs the record's setting.
  if (controller_.Get() == &controller || !HasRecord()) return;
  controller_ = &controller;
  controller.AnimationVM().AnimationPlaybackModeChanged.Add(this, &AnimatedModel::PlayStateChanged);
  GuidesAnimationInterfacePanel& panel = *GuidesUI::AnimInterfacePanel();
  if (!panel.GetPreviewRowForAnimExp(controller)) panel.AddAnimationExperienceManager(controller);
  // Looked up again because the row may just have been added. It takes on the present state of the
  // model, which may have been shown or hidden before the controller linked itself.
  linkedPreviewRow_ = panel.GetPreviewRowForAnimExp(controller);
  if (linkedPreviewRow_) linkedPreviewRow_->Owner().SetActive(isCurrentlyActive_);
}

void AnimatedModel::RemoveAnimation() {
  // Comes before controller_ is cleared, as the handler can only be removed through it.
  if (controller_) controller_->AnimationVM().AnimationPlaybackModeChanged.RemoveAll(this);
  if (GuideModelsManager::Instance) GuideModelsManager::Instance->AnimationModelDeleted(*this);
  controller_ = nullptr;
}

void AnimatedModel::PlayStateChanged(AnimationPlaybackMode mode) {
  // Only switches the hiding on; other modes change nothing here.
  if (mode == AnimationPlaybackMode::Play && DataManager().GetHideScenerySettingForAnimations(*this))
    AnimationSceneryManager::Instance->SetHideSceneryStateOn(true);
}

void AnimatedModel::SetHideScenerySetting(bool hide) {
  DataManager().SetHideScenerySettingForAnimations(*this, hide);
}

// Steps -----------------------------------------------------------------------------------------------

void AnimatedModel::SetActiveState(bool active) {
  GuideModelsManager::Objects& visible = GuideModelsManager::Instance->VisibleAnimationModels;
  // Removing this model first keeps it from being listed twice when it is activated again. Entries
  // whose model is gone are dropped too, so that they don't keep the animation button active.
  std::erase_if(visible, [this](const auto& model) { return !model || model.Get() == this; });
  if (active) visible.emplace_back(this);
  GuidesUI::StepPanel()->SetAnimationButtonActive(!visible.empty());
  if (linkedPreviewRow_) linkedPreviewRow_->Owner().SetActive(active);
  // Has to be set before SetMaterialState below, which reads it.
  isCurrentlyActive_ = active;
  // A hidden model must not play on. Showing it again doesn't resume the animation.
  if (!active && controller_) controller_->AnimationVM().Command(AnimationPlaybackMode::Pause);
  for (MeshNodeViewModel* node : Nodes())
    if (node) node->SetIsHidden(!active);
  SetMaterialState(false);
}

// The argument is ignored: it is there so that the method fits OnShowHiddenChanged, and the
// model's own state is what gets passed on.
void AnimatedModel::SetMaterialState(bool) {
  GuideModelsManager::Instance->ShowModel(Owner(), isCurrentlyActive_);
}

void AnimatedModel::LoadAStep(engine::Guid stepId) {
  SetActiveState(DataManager().GetActiveState(*this, stepId));
  LoadPose(stepId);
}

void AnimatedModel::UnloadAStep(engine::Guid stepId) {
  // Saving comes first, while the model still has the visibility it had on this step; hiding it
  // before that could store it as hidden.
  SaveData(stepId);
  if (isCurrentlyActive_) SetActiveState(false);
}

}  // namespace brindlow
