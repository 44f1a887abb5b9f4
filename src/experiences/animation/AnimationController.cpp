/*
 * Takes the animations of one model instance from their files to playback. Initialise ties the
 * controller to the panel and its row; LoadAnimationExperiences then starts a routine that waits
 * for a background load and hands the definitions to the view model. Initialise has to come first,
 * because the row shows the progress and the errors of the load. DestroyExperience undoes all of
 * this.
 */
#include "experiences/animation/AnimationController.h"

#include "engine/core/World.h"
#include "engine/data/DataError.h"
#include "engine/data/Fields.h"
#include "experiences/animation/IAnimatedModel.h"
#include "experiences/animation/LoadAnimationFile.h"
#include "experiences/animation/panels/AnimationPreviewRow.h"
#include "experiences/animation/panels/IAnimationUI.h"
#include "shell/ExperienceState.h"
#include "ui/messages/ErrorPanelViewModel.h"
#include "ui/messages/ProgressPanelViewModel.h"
#include "web/BackgroundLoad.h"
#include "web/records/CADFile.h"
#include "web/ShowProgressOf.h"

namespace brindlow {

COMPONENT(AnimationController, FIELD(animationViewModel_).Required())

void AnimationController::Initialise(IAnimationUI& panel) {
  animationUI_ = &panel;
  panel.AddAnimationExperienceManager(*this);
  linkedPreviewRow_ = panel.GetPreviewRowForAnimExp(*this);
}

std::string AnimationController::ModelDisplayName() const {
  return cadFile_ ? cadFile_->Name : std::string();
}

void AnimationController::LoadAnimationExperiences(int instanceId, engine::SceneObject& modelRoot,
                                                   std::shared_ptr<CADFile> file, Experiences experiences) {
  animationViewModel_->SetInstanceId(instanceId);
  modelRoot_ = &modelRoot;
  cadFile_ = std::move(file);
  // The file and the root must be stored by now, since the routines read them.
  StartRoutine(MonitorLoad(std::move(experiences)));
  if (ExperienceState::Instance().IsGuideRunning()) StartRoutine(SetGuidesAnimatedModel());
}

engine::Routine AnimationController::MonitorLoad(Experiences experiences) {
  // Shared by the loader, which fills it, and this routine, which takes the definitions out once
  // the load is complete.
  const auto reader = std::make_shared<LoadAnimationFile>();
  const auto loader = std::make_shared<ExperienceFileLoaded>(reader, cadFile_->Id, std::move(experiences));
  loader->LoadInBackground();
  const engine::Ref<ProgressPanelViewModel> progress =
      linkedPreviewRow_ ? linkedPreviewRow_->ProgressPanelVM() : nullptr;
  const WorkInProgress work{.isComplete = [loader] { return loader->IsComplete(); },
                            .progress = &BackgroundLoad::Progress,
                            .opensPanel = false};
  co_await ShowProgressOf(work, progress.Get(), "Processing Animation...");

  if (loader->IsError()) co_return ShowErrorMessage(loader->Error());
  // The model may have gone during the wait, so the reference is tested again before it is used.
  if (!modelRoot_) co_return;
  try {
    animationViewModel_->ShowAnimationView(std::move(reader->AnimationDefinitions), *modelRoot_, cadFile_->UnitScale);
  } catch (const engine::DataError& fault) {
    ShowErrorMessage(std::string(LoadAnimationFile::kFailurePrefix) + fault.what());
  }
}

void AnimationController::ShowErrorMessage(const std::string& message) const {
  if (linkedPreviewRow_) linkedPreviewRow_->ErrorPanelVM()->ShowError("Animation Load Error", message, nullptr, false);
}

// Looks once a frame until an animated model turns up among the root's parents, inactive ones
// included, and then registers this controller with it. Ends without doing so when the root goes.
engine::Routine AnimationController::SetGuidesAnimatedModel() {
  while (modelRoot_) {
    if (auto* model = modelRoot_->GetInParents<IAnimatedModel>(engine::Reach::InactiveToo))
      co_return model->SetAnimationExperienceManager(*this);
    co_await engine::NextFrame();
  }
}

void AnimationController::DestroyExperience() {
  // Routines stop first, so that a load that ends now can't show an animation that is being
  // removed. The object goes last, as the steps before still use its components.
  StopAllRoutines();
  animationViewModel_->RemoveAnimation();
  if (animationUI_) animationUI_->RemoveAnimationExperienceManager(*this);
  Owner().World().Destroy(&Owner());
}

}  // namespace brindlow
