/*
 * Runs a progress panel from ShowProgress to a reported value of 1, and on request blocks what
 * stands around it meanwhile. SetProgress either hands the value to motion_, which OnUpdate draws
 * each frame, or closes the panel. The two blocked lists record what BlockInteraction switched
 * off; closing, cancelling and OnDisable all give it back through UnblockInteraction.
 */
#include "ui/messages/ProgressPanelViewModel.h"

#include "engine/data/Fields.h"
#include "engine/physics/Collider.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "input/pointer/GazeManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "shell/SceneObjectExtensions.h"

using namespace engine;

namespace brindlow {

COMPONENT(ProgressPanelViewModel, FIELD(progressBar_).Required(), FIELD(progressMessage_),
          FIELD(indeterminateIndicator_), FIELD(cancelButton_), FIELD(isClosingParents_), FIELD(isBlockingInteraction_),
          FIELD(PanelShowCallback), METHOD(Cancel), METHOD(SetMessage))

std::string ProgressPanelViewModel::Message() const {
  return progressMessage_ ? progressMessage_->Text() : std::string();
}

void ProgressPanelViewModel::SetMessage(const std::string& message) {
  if (progressMessage_) progressMessage_->SetText(message);
}

void ProgressPanelViewModel::Show(bool withAncestors) {
  if (withAncestors)
    SceneObjectExtensions::EnsureActive(&Owner());
  else
    Owner().SetActive(true);
}

void ProgressPanelViewModel::ShowProgress(const std::string& message, std::function<void()> cancelCallback,
                                          bool forceActiveRecursively) {
  SetMessage(message);
  motion_.Restart(*progressBar_, indeterminateIndicator_, 0.5);
  cancelCallback_ = std::move(cancelCallback);
  if (cancelButton_) cancelButton_->SetActive(cancelCallback_ != nullptr);
  Show(forceActiveRecursively);
  BlockInteraction();
  PanelShowCallback();
}

void ProgressPanelViewModel::SetProgress(float value, bool forceActiveRecursively) {
  // 0.4 is only stored, and the bar eases to it; 1 or more closes the panel. Exactly 0 empties the
  // bar and lets the indicator sweep again.
  if (value < 1) {
    if (forceActiveRecursively) Show(true);
    motion_.progress = value;
    return;
  }
  if (isClosingParents_)
    SceneObjectExtensions::DeactivateParentHierarchy(&Owner());
  else
    Owner().SetActive(false);
  // OnDisable may have done this already; a second call finds both lists empty and changes
  // nothing.
  UnblockInteraction();
  SetMessage("");
}

void ProgressPanelViewModel::Cancel() {
  if (cancelButton_) cancelButton_->SetActive(false);
  motion_.progress = 0;
  // Must come before the callback: if that shows the next progress, the block set up for it has to
  // stay.
  UnblockInteraction();
  SetMessage("Cancelling...");
  // A copy, because ShowProgress assigns cancelCallback_ and would otherwise replace the function
  // while it runs.
  const std::function<void()> callback = cancelCallback_;  // which may show the next progress
  if (callback) callback();
  if (const GazeManager* rays = GazeManager::Instance)  // the rays can use the blocked panels again
    for (GazeRayHandler* ray : rays->GetActiveRayHandlers()) ray->SetIsHoveredOverInactiveGestureUIOverride(false);
}

void ProgressPanelViewModel::OnUpdate() {
  motion_.Advance(*progressBar_, indeterminateIndicator_);
}

void ProgressPanelViewModel::OnDisable() {
  UnblockInteraction();
}

void ProgressPanelViewModel::BlockInteraction() {
  if (!isBlockingInteraction_) return;
  // Gives back what an earlier show blocked, so that the lists are built anew from the panel's
  // present surroundings.
  UnblockInteraction();
  const SceneObject* surroundings = Owner().Parent();
  if (!surroundings) return;
  for (Collider* collider : surroundings->GetAllBelow<Collider>()) {
    // Only what was on is recorded. Otherwise UnblockInteraction would switch on a collider that
    // was off before the panel came; the groups below follow the same rule.
    if (!collider->IsEnabled()) continue;
    collider->SetEnabled(false);
    blockedColliders_.emplace_back(collider);
  }
  for (SceneObject* beside : surroundings->Children()) {
    // The panel itself is left out, or its own cancel button would take no pointer.
    if (beside == &Owner() || !beside->Get<RectTransform>()) continue;
    CanvasGroup* group = beside->GetOrAdd<CanvasGroup>();
    if (!group->TakesPointer()) continue;
    group->SetTakesPointer(false);
    blockedGroups_.emplace_back(group);
  }
}

void ProgressPanelViewModel::UnblockInteraction() {
  for (const Ref<Collider>& collider : std::exchange(blockedColliders_, {}))
    if (collider) collider->SetEnabled(true);
  for (const Ref<CanvasGroup>& group : std::exchange(blockedGroups_, {}))
    if (group) group->SetTakesPointer(true);
}

}  // namespace brindlow
