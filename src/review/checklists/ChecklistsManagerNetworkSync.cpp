// ChecklistsManager: sends the presenter's changes to the other users, and applies those that arrive.
#include "review/checklists/ChecklistsManager.h"

#include "engine/core/Log.h"
#include "engine/data/Text.h"
#include "layoutmodel/LayoutActions.h"
#include "review/checklists/panel/ChecklistOverviewPanel.h"
#include "shell/ApplicationManager.h"
#include "shell/SessionState.h"

using namespace engine;

namespace brindlow {

using Change = ChecklistModificationType;

namespace {

// The result can be null, so the senders test it before each call. It is asked for anew each time,
// so a change of role takes effect with the next message.
ILayoutActionListener* Listener() {  // none unless this user presents
  return SessionState::Publish(ApplicationManager::Instance().LayoutActionListener());
}

// Turns the edited field into the text that ApplyContent reads back on the other side, so the two
// switches must agree on the types and on the format of each. A status whose enum value is 2
// travels as "2". No value means that this type is not sent as a step edit; an empty text is a
// value and is sent, so clearing a summary reaches the others too.
std::optional<std::string> ContentOf(const ChecklistStep& step, Change type) {
  switch (type) {
    case Change::StepStatus:
      return NumberText(static_cast<int>(step.StepStatus));
    case Change::StepSummary:
      return step.Summary;
    case Change::StepDescription:
      return step.Description;
    case Change::StepPinTransform:
      return step.GetPinTransformCSVString();
    case Change::StepTextComment:
      return step.Comment;
    case Change::StepLinkedSessionComment:
      return step.AttachedSessionCommentGUID;
    case Change::StepLinkedPartsChanged:
      return step.GetHighlightedPartsInstanceIDCSVString();
    default:
      return std::nullopt;
  }
}

// Text that is not a number is dropped without a message, while a number outside the enum is
// logged. The range test takes Undefined as the highest status, so a new status has to be placed
// before it.
void ApplyStatus(ChecklistStep& step, const std::string& content) {
  const std::optional<int> value = ParseInt(content);
  if (!value) return;
  if (*value < 0 || *value > static_cast<int>(StepStatus::Undefined))
    return Log::Error(
        "In NetworkReceiveChecklistStepModify, received step status int that is not a valid StepStatus enum");
  step.SetStepStatus(static_cast<StepStatus>(*value));
}

// The counterpart of ContentOf, run on this user's own copy of the step. It is reached only
// through ApplyModification, while isReceiving_ is set, so a setter that reports its change does
// not send it out again.
void ApplyContent(ChecklistStep& step, Change type, const std::string& content) {
  switch (type) {
    case Change::StepStatus:
      return ApplyStatus(step, content);
    case Change::StepSummary:
      return step.SetSummary(content);
    case Change::StepDescription:
      return step.SetDescription(content);
    case Change::StepPinTransform:
      return step.SetPinTransformFromCSVString(content);
    case Change::StepTextComment:
      return step.SetComment(content);
    case Change::StepLinkedPartsChanged:
      return step.SetLinkedPartsByInstanceIDCSVString(content);
    case Change::StepLinkedSessionComment:
      // Text that does not parse as a GUID leaves the present link as it was.
      if (const std::optional<Guid> id = Guid::Parse(content)) step.SetAttachedSessionCommentGUID(id->ToText());
      return;
    default:
      return;
  }
}

}  // namespace

// Sending -------------------------------------------------------------------------------------------------

void ChecklistsManager::NotifyCurrentStepChanged(Step step) {
  CurrentStepChanged(step);
  // An index is sent because each user holds a separate copy of the steps. A step that is not in
  // the open checklist gives -1, which the receivers show as the overview.
  NetworkSendChecklistStepChanged(GetStepIndex(*step));
}

void ChecklistsManager::NotifyStepEdited(const ChecklistStep& step, Change type) {
  const int index = GetStepIndex(step);
  // An edit of a step outside the open checklist ends here, with neither an event nor a message.
  if (index < 0) return;
  StepEdited(currentChecklist_->Steps[index]);
  // The event above is raised for followers as well, so that their pages and pins see applied
  // changes; only the sending is left to the presenter.
  if (!isHost_) return;
  Log::Warning("In NetworkSendChecklistStepModified with modificationType = {}", EnumText(type));
  if (const std::optional<std::string> content = ContentOf(step, type))
    NetworkSendModification({index, type, *content});
  else
    Log::Warning("In NetworkSendChecklistStepModified, received step modification that will not be networked");
}

void ChecklistsManager::NotifyChecklistNameEdited() {
  if (!currentChecklist_) return;
  Log::Info("In ChecklistsManager, ChecklistNameEdited, with name = {}", currentChecklist_->Name);
  // The -1 says that no step is meant. For the three checklist texts the receiver goes by the type
  // alone and does not look at the index.
  NetworkSendModification({-1, Change::ChecklistNameChanged, currentChecklist_->Name});
}

void ChecklistsManager::NotifyChecklistSummaryEdited() {
  if (!currentChecklist_) return;
  Log::Info("In ChecklistsManager, ChecklistSummaryEdited, with summary = {}", currentChecklist_->Summary);
  NetworkSendModification({-1, Change::ChecklistSummaryChanged, currentChecklist_->Summary});
}

void ChecklistsManager::NotifyChecklistDescriptionEdited() {
  if (!currentChecklist_) return;
  Log::Info("In ChecklistsManager, ChecklistDescriptionEdited, with description = {}", currentChecklist_->Description);
  NetworkSendModification({-1, Change::ChecklistDescriptionChanged, currentChecklist_->Description});
}

void ChecklistsManager::NetworkSendChecklistLoad(bool isInstanceLoad, Guid checklistID) {
  if (Listener()) Listener()->ChecklistLoad(isInstanceLoad, checklistID.ToText());
}

void ChecklistsManager::NetworkSendChecklistStepChanged(int stepIndex) {
  if (!Listener()) return;
  Log::Warning("In NetworkSendChecklistStepChanged with stepIndex = {}", stepIndex);
  Listener()->ChecklistStepChanged(stepIndex);
}

void ChecklistsManager::NetworkSendModification(const Modification& change) {
  // Applying a received change calls the same setters and step methods as a local edit. Without
  // the flag, a user who has become presenter during the replay could send the former presenter's
  // changes out again.
  if (Listener() && !isReceiving_)
    Listener()->ChecklistStepModify(change.stepIndex, static_cast<int>(change.type), change.content);
}

// Receiving -----------------------------------------------------------------------------------------------

void ChecklistsManager::NetworkReceiveChecklistLoad(bool isInstanceLoad, const std::string& checklistID) {
  if (!isEnabled_ || isHost_) return;  // a new presenter may still be replaying the former one's state
  const std::optional<Guid> id = Guid::Parse(checklistID);
  if (!id)
    return Log::Error("In NetworkReceiveChecklistLoad, received checklistID string that can not be parsed as a GUID");
  // The flag and the id together tell three cases apart: false with an empty id means the
  // checklist was closed, true with an empty id an ad-hoc one, and a filled id a file to fetch,
  // with the flag choosing between instance and template.
  const bool isOpen = isInstanceLoad || !id->IsEmpty();
  // The former checklist goes first, so that steps and edits arriving from now on are not applied
  // to it.
  DropChecklist();
  SetInterfaceState(State::NoHostChecklist);
  SetHostIsViewingChecklistState(isOpen);
  if (!isOpen) return;
  ShowPanel();
  // An ad-hoc checklist has no file and starts at once. Otherwise the routine in work_ makes
  // IsFollowingChecklist true before there is a checklist, which lets changes queue up during the
  // download.
  id->IsEmpty() ? EnterAdhocCreationMode() : Run(FollowChecklist(isInstanceLoad, *id));
}

void ChecklistsManager::NetworkReceiveChecklistStepChange(int stepIndex) {
  if (!IsFollowingChecklist()) return;
  // Only the latest step is kept: if 2 and then 4 arrive while the package loads, 4 alone is
  // shown.
  lateUserJoinChecklistStep_ = stepIndex;
  ApplyLateUserJoinActions();
}

void ChecklistsManager::NetworkReceiveChecklistStepModify(int stepIndex, int modificationType,
                                                          const std::string& content) {
  if (!IsFollowingChecklist()) return;
  const auto type = static_cast<Change>(modificationType);
  // The number comes from another user and may have no enumerator here, so it is checked before it
  // enters the queue.
  if (EnumText(type).empty())
    return Log::Error(
        "In NetworkReceiveChecklistStepModify, received unknown ChecklistModificationType with int value {}",
        modificationType);
  // Even a change that could be applied at once goes through the queue, which keeps it behind
  // those still waiting. Indexes depend on the additions and removals before them.
  lateUserJoinChecklistModifications_.push_back({stepIndex, type, content});
  ApplyLateUserJoinActions();
}

// The change of step is applied last: when the presenter adds a step, it is sent before the addition.
void ChecklistsManager::ApplyLateUserJoinActions() {
  // Returning here loses nothing, as both members stay filled. The method is called again when the
  // checklist has loaded and when the late join is complete.
  if (!currentChecklist_ || SessionState::Instance().IsReplaying(SessionState::Replay::Layout)) return;
  isReceiving_ = true;
  // The exchange empties the member before the first change is applied, so the loop walks a list
  // of its own and no change is applied twice.
  for (const Modification& change : std::exchange(lateUserJoinChecklistModifications_, {})) ApplyModification(change);
  isReceiving_ = false;
  // With three steps, a waiting change to index 3 and an addition at 3, the addition makes the
  // fourth step first and the index is then valid.
  if (const std::optional<int> step = std::exchange(lateUserJoinChecklistStep_, {})) ApplyStepChange(*step);
}

// With three steps, 0 to 2 open the page of that step and a negative index opens the overview.
// Needs an open checklist, which the caller has tested.
void ChecklistsManager::ApplyStepChange(int stepIndex) {
  if (stepIndex >= currentChecklist_->StepCount())
    Log::Error(
        "Recieved Step Change index which is greater than number of steps, ignoring now, but will change when step is "
        "added");
  else if (stepIndex < 0)
    DisplayChecklistOverview(false);
  else
    DisplayChecklistStepDetails(currentChecklist_->Steps[stepIndex]);
}

void ChecklistsManager::ApplyModification(const Modification& change) {
  const auto& [index, type, content] = change;
  switch (type) {
    case Change::ChecklistNameChanged:
      Log::Warning("In NetworkReceiveChecklistStepModify, Got Checklist Name Changed to {}", content);
      currentChecklist_->SetName(content);
      return checklistOverviewPanel_->RefreshTextDisplays();
    case Change::ChecklistSummaryChanged:
      Log::Info("In NetworkReceiveChecklistStepModify, Got Checklist Summary Changed to {}", content);
      currentChecklist_->SetSummary(content);
      return checklistOverviewPanel_->RefreshTextDisplays();
    case Change::ChecklistDescriptionChanged:
      Log::Info("In NetworkReceiveChecklistStepModify, Got Checklist Description Changed to {}", content);
      currentChecklist_->SetDescription(content);
      return checklistOverviewPanel_->RefreshTextDisplays();
    case Change::ChecklistStepAdded:
      Log::Info("In NetworkReceiveChecklistStepModify, Got Checklist Step Added at index {}", index);
      // The message carries only the index. The new step starts from this user's own default, and
      // its texts arrive as edits of their own.
      return AddNewStepAtIndex(GetDefaultAdhocStep(), index);
    case Change::ChecklistStepRemoved:
      Log::Info("In NetworkReceiveChecklistStepModify, Got Checklist Step Removed at index {}", index);
      return RemoveStepAtIndex(index);
    default:
      // The index was counted in the sender's copy, so it is checked against this one; an edit
      // outside it is dropped.
      if (index >= 0 && index < currentChecklist_->StepCount())
        ApplyContent(*currentChecklist_->Steps[index], type, content);
  }
}

}  // namespace brindlow
