// Saving the open layout, and what is known of its last save.
#include <fmt/format.h>

#include "engine/core/Log.h"
#include "layout/editing/grab/GrabManager.h"
#include "layout/editing/menu/InteractionMenuLayoutManager.h"
#include "layout/editing/panels/LayoutSaveCustomNamePanel.h"
#include "layout/editing/ProductionLayoutManager.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/ILayoutContent.h"
#include "layoutmodel/LayoutActions.h"
#include "layoutmodel/package/SaveExperienceManager.h"
#include "shell/ApplicationManager.h"
#include "shell/ISessionControl.h"
#include "shell/RunningSave.h"
#include "shell/SessionState.h"
#include "ui/messages/MessagePanelViewModel.h"
#include "ui/messages/NewerCopyQuestion.h"

namespace brindlow {

using engine::Log;

namespace {

std::function<void(const SaveOutcome&)> TellWhether(ProductionLayoutManager::OnSaved onComplete) {
  return [onComplete = std::move(onComplete)](const SaveOutcome& outcome) {
    if (onComplete) onComplete(outcome.isSaved);
  };
}

void TellOfCancel(const std::function<void(const SaveOutcome&)>& onComplete) {
  if (onComplete) onComplete({});
}

// Empty if the user cancels, or puts the question away with the menu: whoever waits for the save must not wait for
// ever.
engine::Task<std::string> AskForName(engine::Ref<LayoutSaveCustomNamePanel> panel, bool isLayoutExit) {
  const RunningSave::Question question;
  const auto name = std::make_shared<std::optional<std::string>>();
  panel->Show(
      isLayoutExit, [name](const std::string& chosen, bool) { *name = chosen; }, false, nullptr);
  while (!*name && panel && panel->Owner().IsActiveInHierarchy()) co_await engine::NextFrame();
  if (!*name && panel) panel->Cancel();
  co_return name->value_or("");
}

}  // namespace

void ProductionLayoutManager::SaveCurrentExperience(bool isLayoutExit, OnSaved onComplete, bool showUI) {
  Save({.isLayoutExit = isLayoutExit, .showUI = showUI, .onComplete = TellWhether(std::move(onComplete))});
}

void ProductionLayoutManager::SaveAsNewExperience(bool isLayoutExit, OnSaved onComplete, bool showUI, bool forceSave,
                                                  std::function<void()> onCancel) {
  const auto save = [=, manager = engine::Ref(this)](const std::string& name, bool isForLayoutExit) {
    if (manager && !name.empty())
      manager->Save(
          {.newName = name, .isLayoutExit = isForLayoutExit, .showUI = showUI, .onComplete = TellWhether(onComplete)});
  };
  layoutMenuManager_->LayoutSaveCustomNamePanel()->Show(isLayoutExit, save, forceSave, std::move(onCancel));
}

engine::Task<SaveOutcome> ProductionLayoutManager::SaveToLeave(UnsavedWork::SaveAs saveAs) {
  SaveOrder order{.isLayoutExit = true, .tellsOfFailure = false};
  if (saveAs == UnsavedWork::SaveAs::New) {
    if (IProgressIndicator* progress = ApplicationManager::Instance().ProgressIndicator())
      progress->SetProgress(1, true);
    order.newName = co_await AskForName(layoutMenuManager_->LayoutSaveCustomNamePanel(), true);
    if (order.newName->empty()) co_return SaveOutcome();
  }
  for (const auto contents = registry_->Contents(); const engine::Ref<ILayoutContent>& content : contents)
    if (content) content->KeepUnfinishedWork();
  const auto outcome = std::make_shared<std::optional<SaveOutcome>>();
  order.onComplete = [outcome](const SaveOutcome& result) { *outcome = result; };
  const engine::Ref manager(this);
  // Who has just got the presenter's role may still be loading what the others have done.
  while (manager && ISessionControl::Instance && ISessionControl::Instance->IsTakingOver())
    co_await engine::NextFrame();
  if (!manager) co_return SaveOutcome();
  Save(std::move(order));
  while (!*outcome && manager) co_await engine::NextFrame();
  co_return outcome->value_or(SaveOutcome());
}

void ProductionLayoutManager::Save(SaveOrder order) {
  PrepareForLayoutSave();
  exitSaves_ += order.isLayoutExit;
  UpdateGestures();

  const engine::Ref manager(this);
  const auto outcome = std::make_shared<SaveOutcome>();  // not saved if there is no reply
  const auto newerCopy = std::make_shared<std::optional<engine::DateTime>>();
  const auto onReply = [=](const SaveExperienceResponse& response) {
    *newerCopy = response.newerCopy;
    if (manager && !response.newerCopy) *outcome = manager->SaveCompleted(response, order);
  };
  const auto onComplete = [=] {
    if (manager) {
      manager->exitSaves_ -= order.isLayoutExit;
      manager->UpdateGestures();
    }
    if (*newerCopy && manager)
      manager->StartRoutine(manager->AskAboutNewerLayout(**newerCopy, order));
    else if (order.onComplete)
      order.onComplete(*outcome);
  };
  if (order.newName)
    SaveExperienceManager::Instance->SaveAsNewExperience(onComplete, *order.newName, onReply, order.showUI);
  else
    SaveExperienceManager::Instance->SaveCurrentExperience(onComplete, onReply, order.showUI);
}

// Only ends grabs and keeps grabbing enabled, because the user goes on working after a failed save.
void ProductionLayoutManager::PrepareForLayoutSave() {
  if (GrabManager::Instance) GrabManager::Instance->TerminateAllGrabs(false);
}

// Nothing was sent. The order goes on with the answer, and is complete only then.
engine::Routine ProductionLayoutManager::AskAboutNewerLayout(engine::DateTime saved, SaveOrder order) {
  switch (co_await AskAboutNewerCopy(LastLayoutSaveInfo().value_or(LayoutSaveInfo()).ExperienceName, saved, true)) {
    case NewerCopyAnswer::Overwrite:
      LayoutState::Instance().StoredDate = saved;
      co_return Save(std::move(order));
    case NewerCopyAnswer::SaveAsNew:
      order.newName = co_await AskForName(layoutMenuManager_->LayoutSaveCustomNamePanel(), order.isLayoutExit);
      if (order.newName->empty()) co_return TellOfCancel(order.onComplete);
      co_return Save(std::move(order));
    case NewerCopyAnswer::GoBack:
      TellOfCancel(order.onComplete);
  }
}

void ProductionLayoutManager::RenameCurrentExperience(const LayoutSaveInfo& info) {
  if (!ExperienceData::Experience) return;
  const auto renamed = std::make_shared<Experience>(*ExperienceData::Experience);  // a listing may share the record
  renamed->Name = info.ExperienceName;
  renamed->Id = info.ExperienceID;
  ExperienceData::Experience = renamed;
}

SaveOutcome ProductionLayoutManager::SaveCompleted(const SaveExperienceResponse& response, const SaveOrder& order) {
  if (response.wasDeclined) return {};
  if (response.files.empty()) {
    const std::string kind = designReview_ ? "Design Review" : "Layout";
    const std::string reason = response.error.empty() ? "Error: failed to save " + kind : response.error;
    if (order.tellsOfFailure && !RunningSave::TakeFailure(reason))
      layoutMenuManager_->ShowError("Save " + kind, reason);
    return {.reason = reason};
  }

  // Fill gaps in the reply from the request, so that the next save can't overwrite another layout.
  const LayoutSaveInfo asked =
      order.newName ? LayoutSaveInfo{*order.newName} : LastLayoutSaveInfo().value_or(LayoutSaveInfo());
  const std::string name = response.experienceName.empty() ? asked.ExperienceName : response.experienceName;
  const engine::Guid id = engine::Guid::Parse(response.files.front().id).value_or(asked.ExperienceID);
  StoreLayoutSavedInfo(name, id, engine::DateTime::UtcNow(), true, true, response.isDateMissing);
  RenameCurrentExperience(*LastLayoutSaveInfo());
  if (ISessionControl::Instance) ISessionControl::Instance->ForceSaveSession();
  if (order.showUI)
    layoutMenuManager_->MessageVM()->ShowMessage(designReview_ ? "Save Design Review" : "Save Factory Layout",
                                                 "Saved as " + name);
  return {.isSaved = true};
}

void ProductionLayoutManager::StoreLayoutSavedInfo(const std::string& layoutName, engine::Guid layoutID,
                                                   engine::DateTime timeSaved, bool hasBeenSaved, bool isHost,
                                                   bool isDateMissing) {
  std::optional<LayoutSaveInfo>& info = LayoutState::Instance().LastLayoutSaveInfo;
  if (!isHost && !hasBeenSaved && !info)
    comparison_ = StartRoutine(CompareWithPresenters(LayoutState::Instance().StoredDate, timeSaved));
  if (info && !info->ExperienceName.empty() && info->ExperienceName != layoutName) {
    registry_->SetSaveAsNewComponentStatus();
    saveAsNewDuringLoad_ = true;
  }
  info = LayoutSaveInfo{layoutName, layoutID, timeSaved, hasBeenSaved};
  Log::Warning("Storing Last Saved Layout Info, {}", info->GetInfoString());
  if (isHost) return NetworkSendUpdatedLayoutSaveInfo(*info, isDateMissing);
  RenameCurrentExperience(*info);
  // Unless it may be an older copy, what is open here goes on from that version too. Its date was told in whole
  // seconds.
  constexpr double kRestOfSecond = 0.999999;
  if (hasBeenSaved && !comparison_) LayoutState::Instance().StoredDate = timeSaved + kRestOfSecond;
  if (!hasBeenSaved) info->LastModificationTime = engine::DateTime::UtcNow();  // each user's own time of opening
}

// Whoever joins learns from it which stored version the edits belong to, so its time is the platform's date of that. If
// that is missing, it is a time at which the platform surely had it: who joins then asks whether there is a newer one.
void ProductionLayoutManager::NetworkSendUpdatedLayoutSaveInfo(const LayoutSaveInfo& info, bool isDateMissing) const {
  constexpr double kClockDifference = 5;
  ILayoutActionListener* listener = SessionState::Publish(ApplicationManager::Instance().LayoutActionListener());
  if (!listener) return;
  Log::Warning("In NetworkSendUpdatedLayoutSavedInfo, with {}", info.GetInfoString());
  const engine::DateTime date =
      isDateMissing ? info.LastModificationTime + kClockDifference : LayoutState::Instance().StoredDate;
  const engine::DateTime::Parts t = date.ToUtc().Split();
  listener->UpdateLayoutSaveInfo(
      info.ExperienceName, info.ExperienceID.ToText(),
      fmt::format("{:04}-{:02}-{:02} {:02}:{:02}:{:02}", t.year, t.month, t.day, t.hour, t.minute, t.second),
      info.HasBeenSaved);
}

}  // namespace brindlow
