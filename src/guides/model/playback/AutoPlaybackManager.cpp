/*
 * Runs a step's playback as a queue of actions and keeps the viewpoints that go with the steps.
 * While a step loads, actions are added to the queue; after a short wait a routine sorts them and
 * puts the first on the forward button. Each press performs one action and offers the next, until
 * the step tracker offers the next step. Unloading a step empties the queue for its successor. The
 * preview camera is placed at the stored viewpoint whether or not playback is on.
 */
#include "guides/model/playback/AutoPlaybackManager.h"

#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "engine/render/Texture.h"
#include "engine/ui/UiImage.h"
#include "guides/model/GuideData.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesManager.h"
#include "guides/model/playback/AutoPlaybackPanel.h"
#include "guides/model/StepTracker.h"
#include "guides/objects/GhostParent.h"
#include "guides/objects/GuidesGhost.h"
#include "guides/ui/GuidesUI.h"
#include "guides/ui/StepPanel.h"
#include "input/player/VQPlayerManager.h"
#include "shell/ApplicationManager.h"

namespace brindlow {

using engine::Camera;

COMPONENT(AutoPlaybackManager, FIELD(autoPlaybackCamera_).Required(), FIELD(playbackPanel_).Required())

namespace {

constexpr engine::Int2 kPreviewSize{384, 216};

}  // namespace

void AutoPlaybackManager::OnWake() {
  if (!Instance) Instance = this;
  // Kept so that switching playback off can undo what the teleports did to the head.
  if (const Camera* head = Camera::Main()) defaultCameraPosition_ = head->Owner().LocalPosition();
}

void AutoPlaybackManager::OnStart() {
  StepTracker::Instance->StartMonitoring(this);
  StepTracker::Instance->StartMonitoring(playbackPanel_);  // second: its preview needs the camera placed
  // The target has to be set before the panel is handed its texture on the next line.
  autoPlaybackCamera_->SetTarget(engine::Texture::Target("Playback preview", kPreviewSize));
  playbackPanel_->PlaybackCameraPreviewImage()->SetTexture(autoPlaybackCamera_->Target());
  playbackPanel_->Initialise();
}

void AutoPlaybackManager::OnDestroy() {
  // Otherwise the world cursors would stay hidden after this component has gone.
  if (isAutoPlayback_) SetAutoPlaybackModeOn(false);
}

void AutoPlaybackManager::SetAutoPlaybackModeOn(bool isOn) {
  // Stores the new mode and compares the old one with it, so a repeated call touches neither
  // cursors nor head.
  if (std::exchange(isAutoPlayback_, isOn) == isOn) return;
  for (engine::SceneObject* cursor : ApplicationManager::Instance().WorldCursors())
    if (cursor) cursor->SetActive(!isOn);
  if (Camera* head = Camera::Main(); head && !isOn) head->Owner().SetLocalPosition(defaultCameraPosition_);
}

bool AutoPlaybackManager::PlaybackAvailable() const {
  return GuideData().IsPlaybackAvailable();
}

// Playing -------------------------------------------------------------------------------------------------

void AutoPlaybackManager::LoadAStep(engine::Guid stepId) {
  // Started ahead of the viewpoint check, because a step without a viewpoint still has its actions
  // played.
  if (isAutoPlayback_) loadingStep_ = StartRoutine(LoadStep());
  if (!GuideData().PlaybackPositionSet(stepId)) return;
  const engine::Vec3 position = GuideData().GetPlaybackPosition(stepId);
  const engine::Vec3 rotation = GuideData().GetPlaybackRotation(stepId);
  if (isAutoPlayback_ && VQPlayerManager::Instance)
    VQPlayerManager::Instance->TeleportToPoint(position, engine::FromAngles(rotation),
                                               PlayerPositioningType::HeadPosition);
  PlacePreviewCamera(position, rotation);
}

void AutoPlaybackManager::UnloadAStep(engine::Guid) {
  // Stopped first: a routine still waiting would otherwise wake up in the next step and offer that
  // step's actions too early.
  loadingStep_.Stop();
  actionsThisStep_.clear();
  currentAction_ = 0;
}

engine::Routine AutoPlaybackManager::LoadStep() {
  constexpr double kUntilAllHaveRegistered = 0.1;  // seconds
  co_await engine::Seconds(kUntilAllHaveRegistered);
  // Stable, so actions of one type keep the order in which they were added: ghost A, tool, ghost
  // B, media becomes media, tool, ghost A, ghost B.
  std::ranges::stable_sort(actionsThisStep_, {}, &AutoPlaybackAction::ActionType);
  currentAction_ = 0;
  OfferCurrentAction();
}

void AutoPlaybackManager::OfferCurrentAction() {
  // Also the way out for a step without actions: 0 >= 0 offers the next step at once.
  if (currentAction_ >= actionsThisStep_.size()) return StepTracker::Instance->OfferNextStep();
  GuidesUI::StepPanel()->SetNextStepButtonFunction([] { Instance->NextAction(); },
                                                   actionsThisStep_[currentAction_]->ButtonText(), true);
}

void AutoPlaybackManager::NextAction() {
  // The copied pointer keeps the action alive should performing it unload the step and clear the
  // queue. The index moves on beforehand, so a reset to 0 made meanwhile stands. With two actions,
  // the first press takes it from 0 to 1 and offers the second; the next takes it to 2 and offers
  // the next step.
  if (currentAction_ < actionsThisStep_.size()) std::shared_ptr(actionsThisStep_[currentAction_++])->DoAction();
  OfferCurrentAction();
}

void AutoPlaybackManager::AddToActionsThisStep(GuidesMediaItem& media) {
  actionsThisStep_.push_back(std::make_shared<ShowMedia>(media));
}

void AutoPlaybackManager::AddToActionsThisStep(ToolActivator& activator) {
  actionsThisStep_.push_back(std::make_shared<UseTool>(activator));
}

void AutoPlaybackManager::AddToActionsThisStep(IGuideSelectable& selectable) {
  actionsThisStep_.push_back(std::make_shared<SelectPart>(selectable));
}

void AutoPlaybackManager::AddToActionsThisStep(GuidesGhost& ghost) {
  // The action is aimed at the ghost's parent, which must exist here, as it is dereferenced.
  actionsThisStep_.push_back(std::make_shared<MovePart>(*ghost.Parent()));
}

// Viewpoints ----------------------------------------------------------------------------------------------

bool AutoPlaybackManager::PositionSetThisStep() const {
  // Tested first, so that the guide data is asked for only when there is some.
  return GuidesManager::Instance->HasGuideData() &&
         GuideData().PlaybackPositionSet(StepTracker::Instance->CurrentStep());
}

void AutoPlaybackManager::SaveAutoPlaybackPosition(engine::Vec3 position, engine::Vec3 rotation) {
  GuideData().SetPlaybackPosition(StepTracker::Instance->CurrentStep(), position, rotation);
  // Moves the preview along at once, without waiting for the step to be loaded again.
  PlacePreviewCamera(position, rotation);
}

void AutoPlaybackManager::DeleteAutoPlaybackPosition() {
  GuideData().RemovePlaybackPosition(StepTracker::Instance->CurrentStep());
}

void AutoPlaybackManager::PlacePreviewCamera(engine::Vec3 position, engine::Vec3 rotation) {
  autoPlaybackCamera_->Owner().SetPose(position, engine::FromAngles(rotation));
}

void AutoPlaybackManager::RenderAutoPlaybackCam() {
  autoPlaybackCamera_->Render();
}

void AutoPlaybackManager::SetAutoPlaybackPanelActiveState(bool isActive) {
  playbackPanel_->SetPanelIsShowing(isActive);
}

AutoPlaybackPanel* AutoPlaybackManager::PlaybackPanel() const {
  return playbackPanel_;
}

}  // namespace brindlow
