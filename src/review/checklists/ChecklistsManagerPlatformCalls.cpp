// Listing, opening, saving and deleting checklists on the web platform.
#include "review/checklists/ChecklistsManager.h"

#include "engine/core/Log.h"
#include "engine/core/Tasks.h"
#include "engine/data/Text.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "manipulation/Pointer.h"
#include "model/tree/AssemblyManager.h"
#include "review/checklists/LoadChecklistFile.h"
#include "review/checklists/panel/ChecklistIdentifierSelectionPanel.h"
#include "review/checklists/panel/ChecklistInstanceSelectionPanel.h"
#include "review/checklists/panel/ChecklistStepPanel.h"
#include "shell/ISessionControl.h"
#include "shell/Managers.h"
#include "shell/RunningSave.h"
#include "shell/SessionState.h"
#include "shell/VectorExtensions.h"
#include "shell/ZipUtilities.h"
#include "ui/messages/KeptListText.h"
#include "ui/messages/NewerCopyQuestion.h"
#include "ui/messages/ProgressPanelViewModel.h"
#include "web/AskToSignIn.h"
#include "web/cache/FileCacheManager.h"
#include "web/WebClientManager.h"

using namespace engine;

namespace brindlow {

namespace {

using Instances = std::vector<ChecklistInstanceIdentifier>;

// Where the user stands and points, relative to the base model.
void CapturePositionsForChecklist(ChecklistUpload& upload) {
  // Without a base model there is no root, and the positions and the rotation are then given in
  // world space.
  const SceneObject* root = AssemblyManager::Instance().Root();
  const auto textOf = [root](Vec3 point) {
    return VectorExtensions::ToFullString(root ? root->ToLocal(point) : point);
  };
  const SceneObject& head = Camera::Main()->Owner();
  upload.UserPosition = textOf(head.Position());
  // The inverse of the root's rotation takes the model's turn out of the head's. With the model
  // turned by 90 degrees and the head by 120 about the same axis, 30 degrees are stored.
  upload.UserRotation =
      VectorExtensions::ToFullString(ToAngles(glm::inverse(root ? root->Rotation() : kNoRotation) * head.Rotation()));
  upload.ModelPosition = textOf(Pointer::Ray()->Hit().point);
}

// Gathers what goes to the platform with the checklist. It reads the camera, the pointer and the
// model as they are at this moment, so it belongs right before the upload.
ChecklistUpload PrepareChecklistForSave(Checklist& checklist) {
  ChecklistUpload upload;
  upload.SessionName = SessionState::Instance().SessionName();
  upload.ModelId = AssemblyManager::Instance().Id();
  if (ExperienceData::Experience) upload.ExperienceName = ExperienceData::Experience->Name;
  CapturePositionsForChecklist(upload);
  // Has to come before the zip is made, as it brings the linked part IDs in the steps up to date
  // and the zip holds what the checklist contains at that time.
  checklist.SaveAllStepsLinkedPartComponentInstanceIDs();
  upload.ZipData = ZipUtilities::SaveToZipBytes(checklist, LoadChecklistFile::kInstanceEntry);
  return upload;
}

}  // namespace

// Shows a message and keeps input from the pages, until the routine that holds it ends.
class ChecklistsManager::Busy {
 public:
  // Keeps its own references to the two panels, so the destructor does not need the manager.
  // Nothing counts overlapping objects: the first to end gives the input back, so the routines
  // here let one end before they make the next.
  Busy(const ChecklistsManager& manager, const std::string& message)
      : progress_(manager.progressPanelVM_), pages_(manager.panelCanvasGroup_) {
    pages_->SetInteractable(false);
    progress_->ShowProgress(message);
  }
  Busy(const Busy&) = delete;
  ~Busy() {
    // The panels may be gone by the time the routine ends, hence the tests. Being a local object,
    // it also releases the pages on each early co_return.
    if (pages_) pages_->SetInteractable(true);
    if (progress_) progress_->SetProgress(1);
  }

 private:
  Ref<ProgressPanelViewModel> progress_;
  Ref<CanvasGroup> pages_;
};

void ChecklistsManager::Run(Routine work) {
  // The old call is stopped before the new one starts, so work_ holds one routine at a time. A
  // routine that is itself in work_ must therefore await further work and not pass it to Run,
  // which would stop it.
  work_.Stop();
  work_ = StartRoutine(std::move(work));
}

// Listing -------------------------------------------------------------------------------------------------

Routine ChecklistsManager::RefreshAvailableChecklists() {
  const Busy busy(*this, "Fetching Checklists...");
  const auto reply = co_await WebClientManager::Instance()->GetAvailableChecklistsAsync();
  if (!reply) {
    Log::Error("Error acquiring checklists - {}", reply.Error);
    // The panel still shows the list fetched before, so the message gets the time of that list.
    // The time is set only after a successful fetch.
    co_return ShowError("Available Checklists",
                        "The checklists could not be refreshed.\n" + reply.Error + KeptListText(templatesListedAt_));
  }
  templatesListedAt_ = DateTime::Now();
  checklistIdentifierSelectionPanel_->DisplayChecklistIdentifiers(*reply.Result);
}

// The platform is asked for the instances of the whole session, and the choice by template is made
// here. An error is only logged and handed back, because the callers differ in what they tell the
// user.
Task<Reply<Instances>> ChecklistsManager::GetChecklistInstanceIdentifiersForChecklist() {
  const Busy busy(*this, "Fetching saved Checklists...");
  Reply<Instances> reply =
      co_await WebClientManager::Instance()->GetChecklistInstancesAsync(SessionState::Instance().SessionName());
  if (!reply) {
    Log::Error("Error acquiring checklist instances - {}", reply.Error);
    co_return reply;
  }
  // With a template chosen, an instance whose TemplateId is no GUID, such as "Adhoc", parses to no
  // value, differs from the template's id and is removed. Without one, just the "Adhoc" instances
  // stay.
  std::erase_if(*reply.Result, [this](const ChecklistInstanceIdentifier& instance) {
    return currentIdentifier_ ? Guid::Parse(instance.TemplateId) != currentIdentifier_->Id
                              : instance.TemplateId != "Adhoc";
  });
  co_return reply;
}

Routine ChecklistsManager::DisplayChecklistInstancesSelection() {
  const Reply<Instances> reply = co_await GetChecklistInstanceIdentifiersForChecklist();
  if (!reply) co_return ShowError("Saved Checklists", "The saved Checklists can't be listed.\n" + reply.Error);
  // The page changes only when there is something to choose; after an error or an empty list the
  // user stays where they were.
  if (reply.Result->empty())
    co_return ShowError(
        "No Instances Found",
        "No Instances of the selected Checklist were found. Checkout a new Instance to view and modify this Checklist");
  SetInterfaceState(State::SelectChecklistInstance);
  checklistInstanceSelectionPanel_->DisplayChecklistInstances(*reply.Result);
}

void ChecklistsManager::CheckNewInstanceNameIsUnique(std::string name, std::function<void(bool)> onAnswer) {
  Run(AnswerNameIsUnique(std::move(name), std::move(onAnswer)));
}

Routine ChecklistsManager::AnswerNameIsUnique(std::string name, std::function<void(bool)> onAnswer) {
  const Reply<Instances> reply = co_await GetChecklistInstanceIdentifiersForChecklist();
  // Stored names come HTML-encoded and are decoded before the comparison. Case does not count, so
  // "Pump Check" is taken when "pump check" is saved.
  onAnswer(std::ranges::none_of(reply.Result.value_or(Instances()),
                                [&](const auto& saved) { return EqualIgnoringCase(DecodedHtml(saved.Name), name); }));
}

// Opening -------------------------------------------------------------------------------------------------

Routine ChecklistsManager::AcquireChecklistFile(bool isInstanceLoad, Guid id) {
  const Busy busy(*this, "Checking out Checklist...");
  constexpr double kSecondsToTryAgain = 5;
  // It is read before the first wait and decides further down who announces the checklist and who
  // checks out an instance, so a change of role halfway does not make a follower do either.
  const bool isOwn = isHost_;  // a follower may get the role meanwhile
  // The job gets copies of all it needs and does not touch the manager while it runs.
  const auto download = [cache = Managers::Get<FileCacheManager>(), isInstanceLoad, id] {
    return cache->RequestTemplate(id, isInstanceLoad ? "ChecklistInstance.exp" : "Checklist.exp", isInstanceLoad);
  };
  FileCacheManager::FilePath file = co_await StartJob(download);
  // Six retries with five seconds before each give a follower seven attempts and about 30 seconds
  // of waiting, besides the downloads themselves. A user who becomes presenter stops retrying.
  for (int retries = 6; !file && !isHost_ && retries > 0; --retries) {  // a follower can't ask for it again
    co_await RealSeconds(kSecondsToTryAgain);
    file = co_await StartJob(download);
  }
  if (!file) {
    Log::Error("Failed to acquire checklist");
    co_return ShowError("Checklist Error", "Failed to acquire checklist");
  }
  // Announced once the file is known to exist but before it is read, so the others can fetch it in
  // the meantime. If reading or checkout then fails, the destroy message takes the announcement
  // back.
  if (isOwn) NetworkSendChecklistLoad(isInstanceLoad, id);
  Log::Info("Successfully acquired checklist with filename = {}", file->string());

  const std::shared_ptr<Checklist> checklist = co_await LoadChecklist(*file, isInstanceLoad);
  if (!checklist) co_return NetworkSendChecklistDestroy();
  if (isInstanceLoad) {
    // A follower of a new checklist passes both branches and keeps an empty id. IdentifyChecklist
    // later takes that as the sign that an instance must still be made.
    checklist->CheckedOutInstanceID = id;
  } else if (isOwn) {
    const std::string error = co_await CheckoutChecklistInstance(checklist);
    // The checklist has not been made the current one yet, so leaving here drops it.
    if (!error.empty()) ShowError("Failed to Checkout Checklist", error);
    if (!error.empty()) co_return NetworkSendChecklistDestroy();
  }
  OnChecklistLoadCompleted(checklist, !isInstanceLoad);
}

Task<std::shared_ptr<Checklist>> ChecklistsManager::LoadChecklist(std::filesystem::path file, bool isInstanceLoad) {
  const auto reader = std::make_shared<LoadChecklistFile>();
  reader->IsInstanceLoad = isInstanceLoad;
  const auto load = std::make_shared<ExperienceFileLoaded>(reader, false, file);
  load->LoadInBackground();
  // Reading goes on in the background while this waits, and the result may be read only once the
  // load is complete.
  co_await Until([&load] { return load->IsComplete(); });
  if (load->IsError()) ShowError("Checklist", load->Error());
  // The caller sees a failure only as a null checklist, which is why the error text is shown here.
  co_return reader->ChecklistDefinition;
}

Task<std::string> ChecklistsManager::CheckoutChecklistInstance(std::shared_ptr<Checklist> checklist) {
  // Needs a chosen template. It is copied before the wait, so the request does not depend on what
  // happens to the member meanwhile.
  const ChecklistIdentifier origin = *currentIdentifier_;
  const Reply<Guid> reply = co_await WebClientManager::Instance()->CheckoutNewTemplateInstanceAsync(
      origin.Id, origin.Name, origin.Description, SessionState::Instance().SessionName());
  if (!reply) co_return reply.Error;
  // An empty id would read elsewhere as a checklist without an instance, so it counts as a failure
  // even when the reply has no error. The checklist gets its new id only after both tests and
  // otherwise keeps the old one.
  if (reply.Result->IsEmpty()) co_return "The platform gave no checklist.";
  checklist->CheckedOutInstanceID = *reply.Result;
  Log::Info("Successfully checked out checklist, checked out with InstanceID = {}", reply.Result->ToText());
  co_return "";
}

void ChecklistsManager::OnChecklistLoadCompleted(std::shared_ptr<Checklist> checklist, bool isFirstCheckout) {
  SetAdhocMode(false);
  // The flag and the checklist are set before the pages are shown and the waiting changes applied,
  // since both work on the current checklist.
  isFirstCheckout_ = isFirstCheckout;
  currentChecklist_ = checklist;
  // Runs for followers too. Where no template is chosen the name is empty; after a takeover
  // IdentifyChecklist fills in TemplateName.
  checklist->InitialiseAsHost(currentIdentifier_ ? DecodedHtml(currentIdentifier_->Name) : "");
  DisplayChecklistOverview(isHost_ && isFirstCheckout);
  checklistStepPanel_->ResetInterface();
  checklist->LinkAllStepsComponentInstancesFromIDs();  // parts that are still loading follow when they are announced
  // Applies what arrived during the download, which needs the current checklist and its steps in
  // place.
  ApplyLateUserJoinActions();
}

// Another presenter's -------------------------------------------------------------------------------------

Routine ChecklistsManager::FollowChecklist(bool isInstanceLoad, Guid id) {
  // The package does not tell a follower which template was begun, so the id is kept for a
  // takeover. For a saved instance it is cleared, as the template is then looked up from the
  // platform's list.
  followedTemplate_ = isInstanceLoad ? Guid() : id;
  co_await AcquireChecklistFile(isInstanceLoad, id);
  // The role may have come during the download, and the takeover waits until that has ended. If it
  // failed there is no checklist, and TakeChecklistOver goes back to the selection.
  if (isHost_) co_await TakeChecklistOver();
}

// Of a presenter who was lost. A new one is empty until it has a name.
Routine ChecklistsManager::TakeChecklistOver() {
  const bool isNew = isFirstCheckout_ || isAdhocCreationMode_;
  // A new checklist without changes is dropped, while a saved instance stays open even when
  // nothing in it was changed.
  if (!currentChecklist_ || (isNew && !HasUnsavedChecklist())) {
    ReturnToChecklistSelection(false);
    co_return co_await RefreshAvailableChecklists();
  }
  // In ad-hoc creation there is no template to look up. A saved ad-hoc checklist is not in that
  // mode and is still looked up, for its stored date.
  isUnidentified_ = !isAdhocCreationMode_;
  // Shows the page that was open once more, now that this user is the presenter.
  if (currentInterfaceState_ == State::StepDetails)
    DisplayChecklistStepDetails(checklistStepPanel_->CurrentStep());
  else
    DisplayChecklistOverview(false);
  co_await RefreshAvailableChecklists();
  if (isUnidentified_) co_await IdentifyChecklist();  // a failure is told when it is saved, which tries again
}

// Finds out what only the lost presenter knew: the template, and which version of a saved checklist this is. One begun
// from a template gets an instance of its own.
Task<std::string> ChecklistsManager::IdentifyChecklist() {
  const Busy busy(*this, "Fetching saved Checklists...");
  WebClientManager& platform = *WebClientManager::Instance();
  const Guid instance = currentChecklist_->CheckedOutInstanceID;
  Guid origin = followedTemplate_;
  if (!instance.IsEmpty()) {
    // Asks the platform directly, because GetChecklistInstanceIdentifiersForChecklist filters by
    // the chosen template, which is what has to be found out here.
    const Reply<Instances> saved = co_await platform.GetChecklistInstancesAsync(SessionState::Instance().SessionName());
    if (!saved) co_return saved.Error;
    const auto stored = std::ranges::find(*saved.Result, instance, &ChecklistInstanceIdentifier::Id);
    if (stored != saved.Result->end()) {
      origin = Guid::Parse(stored->TemplateId).value_or(Guid());  // none: an ad-hoc one
      // EndSaveIfNewerIsStored compares against this date to notice a later save by somebody else.
      storedDate_ = stored->ModifiedDate;
    }
  }
  const auto templates = co_await platform.GetAvailableChecklistsAsync();
  if (!templates) co_return templates.Error;
  // An ad-hoc checklist has an empty origin, matches no template and leaves currentIdentifier_
  // unset.
  const auto found = std::ranges::find(*templates.Result, origin, &ChecklistIdentifier::Id);
  if (found != templates.Result->end()) {
    currentIdentifier_ = *found;
    currentChecklist_->TemplateName = DecodedHtml(found->Name);
  }
  std::string error;
  if (instance.IsEmpty() && currentIdentifier_) error = co_await CheckoutChecklistInstance(currentChecklist_);
  // The early returns above leave the flag set as well, so after any failure the next save
  // identifies the checklist again.
  isUnidentified_ = !error.empty();
  co_return error;
}

// Leaving -------------------------------------------------------------------------------------------------

void ChecklistsManager::SaveChecklistAndReturn() {
  // A saved instance without changes is simply closed; a new checklist is saved even if nothing
  // was edited.
  if (isAdhocCreationMode_ || isFirstCheckout_ || HasUnsavedChecklist())
    Run(SaveChecklistInstance());
  else
    ReturnToChecklistSelection(false);
}

// Asks the user if somebody has saved the open checklist again since it was opened. None: the save may go on.
Task<std::optional<SaveOutcome>> ChecklistsManager::EndSaveIfNewerIsStored() {
  const auto watch = std::make_shared<SignInWatch>();
  // The lambda shares ownership of the watch, as it runs in a job. The lookup is repeated for as
  // long as AskAgain gives true.
  const auto askAgain = [watch] { return watch->AskAgain(); };
  Reply<Instances> reply = co_await GetChecklistInstanceIdentifiersForChecklist();
  while (!reply && co_await StartJob(askAgain)) reply = co_await GetChecklistInstanceIdentifiersForChecklist();
  // Without the list it is unknown whether a newer version would be overwritten, so the save ends
  // here.
  if (!reply)
    co_return SaveOutcome{.reason = "Nothing was saved, as the newest version can't be looked up.\n" + reply.Error};
  const auto stored =
      std::ranges::find(*reply.Result, currentChecklist_->CheckedOutInstanceID, &ChecklistInstanceIdentifier::Id);
  // An instance missing from the list, or one with the same date as when it was opened, lets the
  // save go on. One opened at 10:00 and stored again at 10:20 leads to the question.
  if (stored == reply.Result->end() || stored->ModifiedDate <= storedDate_) co_return std::nullopt;
  const NewerCopyAnswer answer = co_await AskAboutNewerCopy(currentChecklist_->Name, stored->ModifiedDate, true);
  // This outcome is neither saved nor has a reason, so SaveChecklistInstance shows no error for
  // the user's own choice.
  if (answer == NewerCopyAnswer::GoBack) co_return SaveOutcome();
  if (answer == NewerCopyAnswer::Overwrite) co_return std::nullopt;
  const std::string error = co_await SeparateFromStoredInstance();
  co_return error.empty() ? std::nullopt : std::optional(SaveOutcome{.reason = error});
}

// The next save makes a new instance, with another name. After an error the checklist is as before.
Task<std::string> ChecklistsManager::SeparateFromStoredInstance() {
  if (currentIdentifier_) {
    const std::string error = co_await CheckoutChecklistInstance(currentChecklist_);
    if (!error.empty()) co_return error;
  } else {
    // An ad-hoc checklist has no template to check out. The empty id makes Save upload it as a new
    // instance.
    currentChecklist_->CheckedOutInstanceID = {};
  }
  // Renamed last, after the checkout that can fail, which keeps the promise that an error changes
  // nothing. The suffix is the day, month and year, then the time to the second.
  currentChecklist_->SetName(currentChecklist_->Name + '_' + DateText(DateTime::Now(), "ddMMMyy-HHmmss"));
  co_return "";
}

Routine ChecklistsManager::SaveChecklistInstance() {
  const SaveOutcome outcome = co_await Save();
  if (!outcome.isSaved && !outcome.reason.empty() && !RunningSave::TakeFailure(outcome.reason))
    ShowError("Failed to Save Checklist", outcome.reason);
  // Started on its own and not through Run, because this routine may be the one in work_ and would
  // be stopped.
  if (outcome.isSaved && ISessionControl::Instance)  // it is found again only through its session
    engine::StartRoutine(ISessionControl::Instance->AutoSaveCurrentSession());
}

// Waits for the running call to end, where Run would stop it, since that call may be a save
// already under way. The outcome goes to the caller, and no message is shown here.
Task<SaveOutcome> ChecklistsManager::SaveToLeave() {
  while (work_) co_await NextFrame();
  if (!currentChecklist_) co_return SaveOutcome{.isSaved = true};  // that was a save, or its end
  co_return co_await Save();
}

// Needs an open checklist. The checks come first and may end the save before anything is uploaded;
// the checklist is closed only after a successful upload, so each failure leaves it open.
Task<SaveOutcome> ChecklistsManager::Save() {
  SwitchToolsOff();
  // Comes before the check for a newer version, which needs the template for its filter and the
  // stored date for its comparison.
  if (isUnidentified_) {
    const std::string error = co_await IdentifyChecklist();
    if (!error.empty()) co_return SaveOutcome{.reason = error};
  }
  // A checklist in ad-hoc creation or just made from a template was not opened from a saved
  // version, so there is no date to compare.
  if (!isAdhocCreationMode_ && !isFirstCheckout_)
    if (const std::optional<SaveOutcome> end = co_await EndSaveIfNewerIsStored()) co_return *end;
  const RunningSave running("the checklist");
  const Busy busy(*this, "Saving Checklist...");
  // Packed after the question about a newer copy, because the answer may have given the checklist
  // another name and id.
  ChecklistUpload upload = PrepareChecklistForSave(*currentChecklist_);
  // The last argument says whether a new instance is to be made: true for an empty id, as with a
  // new ad-hoc checklist, and false when an existing instance is written again.
  const std::string error = co_await WebClientManager::Instance()->UploadChecklistAsync(
      std::move(upload), currentChecklist_->CheckedOutInstanceID, currentChecklist_->CheckedOutInstanceID.IsEmpty());
  if (!error.empty()) co_return SaveOutcome{.reason = error};
  Log::Info("Successfully saved and uploaded checklist to server");
  ReturnToChecklistSelection(false);
  co_return SaveOutcome{.isSaved = true};
}

void ChecklistsManager::DeleteChecklistInstanceAndReturn() {
  // Needs an open checklist. The id is passed by value, so the routine does not depend on the
  // checklist staying open.
  Run(DeleteChecklistInstance(currentChecklist_->CheckedOutInstanceID));
}

Routine ChecklistsManager::DeleteChecklistInstance(Guid id) {
  const Busy busy(*this, "Discarding Checklist...");
  // An ad-hoc checklist that was never saved has no instance on the platform, so it is only
  // closed.
  if (!id.IsEmpty()) {
    const std::string error = co_await WebClientManager::Instance()->DeleteTemplateInstanceAsync(id);
    Log::Info("Delete for {}, error = '{}'", id.ToText(), error);
  }
  ReturnToChecklistSelection(false);
}

}  // namespace brindlow
