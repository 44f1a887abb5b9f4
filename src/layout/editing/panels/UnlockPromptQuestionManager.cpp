/*
 * Runs one unlock question at a time; componentInstance_ is the component asked about, and null
 * means that no question is open. ShowPrompt fills the panel and restarts the time, which OnUpdate
 * counts down. Confirming, cancelling, a presenter change, the timeout and an unlock from
 * elsewhere all end in ClosePrompt. Confirming hands the unlock itself to LayoutBehaviour.
 */
#include "layout/editing/panels/UnlockPromptQuestionManager.h"

#include "engine/core/Clock.h"
#include "engine/data/Fields.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/LayoutHelpers.h"
#include "layoutmodel/groups/GroupingManager.h"
#include "shell/SessionState.h"
#include "ui/messages/ProgressDisplays.h"
#include "ui/space/CameraViewFollowerBehaviour.h"

namespace brindlow {

COMPONENT(UnlockPromptQuestionManager, FIELD(cameraViewFollowerPanel_).Required(), FIELD(progressBar_).Required(),
          FIELD(headerText_).Required(), FIELD(componentImage_).Required(), FIELD(defaultImage_).Required(),
          FIELD(groupedComponentImage_).Required(), FIELD(singleComponentMessage_).Required(),
          FIELD(groupedComponentMessage_).Required(), FIELD(promptTimeoutLength_), METHOD(ConfirmUnlock),
          METHOD(CancelUnlock))

void UnlockPromptQuestionManager::OnWake() {
  Instance = this;
  LayoutState::Instance().LockChanged.Add(this, &UnlockPromptQuestionManager::OnComponentLockedStateChanged);
  SessionState::Instance().PresenterChanged.Add(this, [this](bool) { CancelUnlock(); });
  // Also hides the panel at the start, as ClosePrompt switches the owner off.
  ClosePrompt();
}

bool UnlockPromptQuestionManager::IsPromptDisplayPossible() const {
  return !isRecordingPath_;
}

void UnlockPromptQuestionManager::ShowPrompt(ComponentInstance& component) {
  if (!IsPromptDisplayPossible()) return;
  // A prompt that replaces an open one gets the full time again.
  currentRequestTime_ = 0;
  SetPromptDisplay(component.Original());
  progressBar_->SetProgress(1);
  cameraViewFollowerPanel_->SetInitialPosition();
  Owner().SetActive(true);
}

void UnlockPromptQuestionManager::SetPromptDisplay(ComponentInstance& component) {
  componentInstance_ = &component;
  const auto* member = component.Owner().Get<GroupedComponent>();
  // A component outside any group counts as 1, and a group of one member gets the single wording
  // too.
  const int count = member ? GroupingManager::Instance->GetGroupedCollectionCount(member->GroupedIndex()) : 1;
  singleComponentMessage_->SetActive(count <= 1);
  groupedComponentMessage_->SetActive(count > 1);
  if (count > 1) {
    headerText_->SetText(fmt::format("Unlock {} Components?", count));
    return componentImage_->SetSprite(groupedComponentImage_);
  }
  const std::shared_ptr<CADFile>& file = component.CADFile();
  headerText_->SetText(fmt::format("Unlock {}?", file ? file->Name : component.Owner().Name()));
  const std::shared_ptr<engine::Texture> thumbnail = file ? file->ImageSprite() : nullptr;
  componentImage_->SetSprite(thumbnail ? engine::Sprite::Of(thumbnail) : defaultImage_);
}

void UnlockPromptQuestionManager::OnUpdate() {
  currentRequestTime_ += engine::Clock::Step();
  // The reference turns null when the component is destroyed, and a recording can begin while the
  // prompt is open. Checking the time first also keeps the bar from going below 0.
  if (!componentInstance_ || !IsPromptDisplayPossible() || currentRequestTime_ > promptTimeoutLength_)
    return ClosePrompt();
  // With a timeout of 15 seconds, 3 seconds leave 1 - 3 / 15 = 0.8 of the bar.
  progressBar_->SetProgress(1 - currentRequestTime_ / promptTimeoutLength_);
}

void UnlockPromptQuestionManager::ConfirmUnlock() {
  // Taken before ClosePrompt, which clears the field. As the prompt closes before the unlock, a
  // LockChanged that follows finds no open question.
  const ComponentInstance* component = componentInstance_;
  ClosePrompt();
  if (!component) return;
  if (const auto* member = component->Owner().Get<GroupedComponent>())
    LayoutBehaviour::Instance->ComponentGroupUnlock(member->GroupedIndex());
  else
    LayoutBehaviour::Instance->ComponentUnlocked(component->InstanceId());
}

void UnlockPromptQuestionManager::ClosePrompt() {
  componentInstance_ = nullptr;
  Owner().SetActive(false);
}

void UnlockPromptQuestionManager::OnComponentLockedStateChanged(int instanceID, bool locked) {
  if (locked || !componentInstance_ || componentInstance_->InstanceId() != instanceID) return;
  std::shared_ptr<LayoutComponent> record;
  // The event alone does not close the prompt: the status is determined again, and the prompt
  // stays while the component still counts as locked.
  if (!LayoutHelpers::DetermineComponentLockedStatus(componentInstance_, *BaseComponentManager::Instance, record))
    ClosePrompt();
}

}  // namespace brindlow
