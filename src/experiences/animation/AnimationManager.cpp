/*
 * Keeps one AnimationController for each model instance, by its id, and applies the presenter's
 * commands to them. ManageNewAnimationExperience makes a controller from the template and starts
 * its load. Commands can arrive before that load is done, so they go through delayedRequests_ as
 * functions that report whether they could be carried out. Whenever controllers are added or
 * removed, the application is told whether there are any.
 */
#include "experiences/animation/AnimationManager.h"

#include "engine/data/Fields.h"
#include "engine/scene/Template.h"
#include "experiences/animation/panels/AnimationInterfacePanel.h"
#include "shell/ApplicationManager.h"
#include "shell/ExperienceState.h"
#include "shell/SceneObjectExtensions.h"
#include "ui/panels/BasePanelBehaviour.h"
#include "ui/panels/PanelPlacement.h"

namespace brindlow {

COMPONENT(AnimationManager, FIELD(controllerTemplate_).Required(), FIELD(animationInterfacePanel_).Required(),
          FIELD(panelBehaviour_).Required(), FIELD(isActive_))

namespace {

// Made in one place because ChangeAnimation files its request under this key and NetworkedCommand
// looks it up: instance 7 gives "change 7".
std::string ChangeKey(int instanceId) {
  return fmt::format("change {}", instanceId);
}

}  // namespace

void AnimationManager::OnWake() {
  delayedRequests_.SetCondition([] { return ApplicationManager::Instance().IsEverythingLoaded(); });
  // The first manager to wake stays the instance; a later one goes no further than its condition.
  if (Instance) return;
  Instance = this;
  IAnimationManager::Instance = this;
  interfacePanel_ = animationInterfacePanel_.Get();
}

void AnimationManager::OnStart() {
  animationInterfacePanel_->Initialise(*this);
  OpenBesideView(*panelBehaviour_);
  SetAnimationAvailable(false);
}

// Controllers -----------------------------------------------------------------------------------------

void AnimationManager::ManageNewAnimationExperience(int instanceId, engine::SceneObject& modelRoot,
                                                    std::shared_ptr<CADFile> file,
                                                    AnimationController::Experiences experiences) {
  // Overwriting the entry alone would leave the old controller alive with its row, and no longer
  // reachable by its id.
  if (Controller(instanceId)) RemoveTrackedAnimationExperience(instanceId);
  auto* controller = controllerTemplate_->Make(&Owner())->Get<AnimationController>();
  controllers_[instanceId] = controller;
  if (interfacePanel_) controller->Initialise(*interfacePanel_);
  controller->LoadAnimationExperiences(instanceId, modelRoot, std::move(file), std::move(experiences));
  UpdateAvailability();
  // The flag is tested after the guide, so a model that arrives during a guide doesn't use up the
  // first popup. ClearAnimationPanels allows it again.
  if (!ExperienceState::Instance().IsGuideRunning() && !std::exchange(hasDoneFirstTimePopup_, true))
    StartRoutine(ShowPanelBeside(&modelRoot));
}

// Once a new component has its place.
engine::Routine AnimationManager::ShowPanelBeside(engine::Ref<engine::SceneObject> model) {
  co_await engine::NextFrame();
  panelBehaviour_->ShowPanel();
  // The model may have gone during the frame's wait; the panel is then shown without stepping
  // aside.
  if (model) StepAsideFor(*panelBehaviour_, TransformExtensions::RendererBounds(model));
}

AnimationController* AnimationManager::Controller(int instanceId) const {
  const auto found = controllers_.find(instanceId);
  return found == controllers_.end() ? nullptr : found->second.Get();
}

void AnimationManager::RemoveTrackedAnimationExperience(int instanceId) {
  if (AnimationController* controller = Controller(instanceId)) controller->DestroyExperience();
  // Erases the entry even when its controller has already gone, so that it no longer counts as
  // available.
  controllers_.erase(instanceId);
  UpdateAvailability();
}

void AnimationManager::RemoveTrackedAnimationExperience(const AnimationController& controller) {
  const auto found =
      std::ranges::find_if(controllers_, [&](const auto& entry) { return entry.second.Get() == &controller; });
  if (found != controllers_.end()) RemoveTrackedAnimationExperience(found->first);
}

void AnimationManager::ClearAnimationPanels() {
  // Empties the map before the controllers are destroyed, so that nothing that happens meanwhile
  // can change the entries being walked.
  for (const auto& [instanceId, controller] : std::exchange(controllers_, {}))
    if (controller) controller->DestroyExperience();
  hasDoneFirstTimePopup_ = false;
  UpdateAvailability();
}

void AnimationManager::UpdateAvailability() const {
  ApplicationManager::Instance().SetAnimationAvailable(!controllers_.empty());
}

void AnimationManager::SetAnimationAvailable(bool isAvailable) {
  if (panelBehaviour_) panelBehaviour_->SetPanelIsAvailable(isAvailable);
}

// Sessions --------------------------------------------------------------------------------------------

void AnimationManager::SetActiveState(bool isActive) {
  isActive_ = isActive;
  InControlStatusChanged(isActive);
}

// None both for an unknown instance and for one that isn't ready to play yet.
AnimationViewModel* AnimationManager::ReadyViewModel(int instanceId) const {
  const AnimationController* controller = Controller(instanceId);
  return controller && controller->AnimationVM().PlaybackReady() ? &controller->AnimationVM() : nullptr;
}

void AnimationManager::NetworkedCommand(int instanceId, int command, int frameNumber, bool loop) {
  // Copies the arguments, as it may run after this call has returned.
  const auto play = [=, this] {
    AnimationViewModel* player = ReadyViewModel(instanceId);
    // A change that still waits goes first, or the command would play the animation that is about
    // to be replaced. A waiting change for instance 7 holds back playback for 7, but not for 8.
    if (!player || delayedRequests_.Contains(ChangeKey(instanceId))) return false;
    player->NetworkedPlaybackCommand(command, frameNumber, loop);
    return true;
  };
  delayedRequests_.Receive(play, fmt::format("playback {}", instanceId));
}

void AnimationManager::ChangeAnimation(int instanceId, int definitionIndex, int framesetIndex) {
  const auto change = [=, this] {
    AnimationViewModel* player = ReadyViewModel(instanceId);
    if (player) player->NetworkedChangeAnimationCommand(definitionIndex, framesetIndex);
    // False keeps the change from counting as done while the view model isn't ready.
    return player != nullptr;
  };
  delayedRequests_.Receive(change, ChangeKey(instanceId));
}

}  // namespace brindlow
