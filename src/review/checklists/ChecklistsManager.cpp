#include "review/checklists/ChecklistsManager.h"

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiText.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "review/checklists/ChecklistPinManager.h"
#include "review/checklists/panel/ChecklistIdentifierSelectionPanel.h"
#include "review/checklists/panel/ChecklistInstanceSelectionPanel.h"
#include "review/checklists/panel/ChecklistOverviewPanel.h"
#include "review/checklists/panel/ChecklistsPanel.h"
#include "review/checklists/panel/ChecklistStepPanel.h"
#include "review/comments/CommentsManager.h"
#include "review/SaveWithSession.h"
#include "shell/SessionState.h"
#include "shell/TrueOrFalse.h"
#include "ui/menu/InteractionMenuManager.h"
#include "ui/menu/InteractionMenuToggle.h"
#include "ui/messages/ErrorPanelViewModel.h"
#include "ui/messages/ProgressPanelViewModel.h"
#include "ui/messages/QuestionDialogViewModel.h"
#include "web/PreferenceManager.h"
#include "web/records/PlatformRecords.h"

using namespace engine;

namespace brindlow {

using enum ChecklistInterfaceState;
using Buttons = QuestionDialogViewModel::Buttons;

COMPONENT(ChecklistsManager, FIELD(checklistsPanel_).Required(),
          FIELD(hostNotViewingChecklistBlockingPanel_).Required(), FIELD(backButton_).Required(),
          FIELD(panelCanvasGroup_).Required(), FIELD(pinManager_).Required(), FIELD(titleText_).Required(),
          FIELD(pinToggle_).Required(), FIELD(partSelectToggle_).Required(), FIELD(activeActionKey_).Required(),
          FIELD(checklistIdentifierSelectionPanel_).Required(), FIELD(checklistInstanceSelectionPanel_).Required(),
          FIELD(checklistOverviewPanel_).Required(), FIELD(checklistStepPanel_).Required(),
          FIELD(progressPanelVM_).Required(), FIELD(errorPanelVM_).Required(), FIELD(openChecklistQDVM_).Required(),
          FIELD(saveChecklistQDVM_).Required(), FIELD(settingsGreen_), FIELD(settingsOrange_), FIELD(settingsRed_),
          FIELD(settingsUndefined_), METHOD(OnBackButtonPressed))

static const char* TitleOf(ChecklistInterfaceState state) {
  switch (state) {
    case SelectChecklistIdentifier:
      return "Available Checklists";
    case SelectChecklistInstance:
      return "Saved Checklists";
    case ChecklistOverview:
      return "Checklist Overview";
    case StepDetails:
      return "Step Details";
    default:
      return "Checklists";
  }
}

// Coming and going ----------------------------------------------------------------------------------------

void ChecklistsManager::OnWake() {
  Instance = this;
  isEnabled_ = PreferenceManager::Instance().EnableChecklists() && SessionState::Instance().IsInSession();
  checklistsPanel_->Initialise(*this);
}

void ChecklistsManager::OnStart() {
  if (!isEnabled_) return checklistsPanel_->ClosePanel();
  checklistOverviewPanel_->Initialise();
  checklistStepPanel_->Initialise();
  BaseComponentManager::Instance->NewComponentInstanceAdded.Add(this, &ChecklistsManager::OnNewComponentInstanceAdded);
  SessionState::Instance().PresenterChanged.Add(this, [this](bool isPresenter) {
    if (isPresenter != isHost_) OnPresenterStateChanged(isPresenter);
  });
  OnPresenterStateChanged(SessionState::Instance().IsPresenter());
  RegisterUnsavedWork();
}

// One that still has no name is empty. Losing the presenter's role closes the checklist.
void ChecklistsManager::RegisterUnsavedWork() {
  const auto find = [this](UnsavedWork::WayOut) -> std::optional<UnsavedItem> {
    const bool isUnsaved = currentChecklist_ && !checklistOverviewPanel_->ChecklistNewNameRequired() &&
                           (isFirstCheckout_ || isAdhocCreationMode_ || HasUnsavedChecklist());
    if (!isHost_ || !isUnsaved) return std::nullopt;
    return UnsavedItem{.name = "Checklist", .details = DecodedHtml(currentChecklist_->Name)};
  };
  const auto drop = [this] {
    if (isFirstCheckout_ && currentChecklist_) DeleteChecklistInstanceAndReturn();
  };
  const auto save = [this](UnsavedWork::SaveAs) { return SaveWithSession(SaveToLeave()); };
  UnsavedWork::Instance().Register(this, {.find = find, .save = save, .drop = drop});
}

void ChecklistsManager::Initialise() {
  if (std::exchange(initialised_, true)) return;
  InteractionMenuManager& menu = *InteractionMenuManager::Instance;
  menu.MenuModeChanged.Add(this, &ChecklistsManager::OnMenuModeChanged);
  menu.AddToInteractionToggleGroup(activeActionKey_, InteractionMenuManager::Toggles{pinToggle_, partSelectToggle_});
}

void ChecklistsManager::OnDestroy() {
  work_.Stop();
  InteractionMenuManager* menu = InteractionMenuManager::Instance;
  if (initialised_ && menu && menu->HasInteractionToggleGroup(activeActionKey_))
    menu->RemoveFromInteractionToggleGroup(activeActionKey_,
                                           InteractionMenuManager::Toggles{pinToggle_, partSelectToggle_});
  if (checklistsPanel_) checklistsPanel_->DestroyPanel();  // it may be locked to the menu
}

void ChecklistsManager::SetModeActiveState(bool isActive) {
  if (!isEnabled_) return;
  isActive ? Initialise() : SwitchToolsOff();
  const bool isListMissing = isHost_ && !templatesListedAt_ && currentInterfaceState_ == SelectChecklistIdentifier;
  if (isActive && isListMissing && !work_) Run(RefreshAvailableChecklists());
  if (pinManager_) pinManager_->SetPinActiveStates(isActive);
}

void ChecklistsManager::OnMenuModeChanged(InteractionMenuMode mode) {
  if (mode == InteractionMenuMode::MultiUserClient || mode == InteractionMenuMode::MultiUserHostLayouts)
    pinManager_->SetPinActiveStates(mode == InteractionMenuMode::MultiUserHostLayouts);
  else if (mode != InteractionMenuMode::SelectModel)
    Owner().World().Destroy(&Owner());
}

// Who hands over was asked about the checklist, and closes it for everybody. So one that is open here now is that of a
// presenter who was lost.
void ChecklistsManager::OnPresenterStateChanged(bool isHost) {
  if (isHost_ && !isHost) NetworkSendChecklistDestroy();
  const bool isLeftBehind = isHost && IsFollowingChecklist();
  isHost_ = isHost;
  HostStatusChanged(isHost);
  SetHostIsViewingChecklistState(isHost);
  if (isLeftBehind) {
    if (currentChecklist_) Run(TakeChecklistOver());  // else once it has loaded
    return;
  }
  DropChecklist();
  isHost ? ReturnToChecklistSelection(initialised_) : SetInterfaceState(NoHostChecklist);
}

void ChecklistsManager::SetHostIsViewingChecklistState(bool isViewing) {
  hostNotViewingChecklistBlockingPanel_->SetActive(!isHost_ && !isViewing);
}

// Pages ---------------------------------------------------------------------------------------------------

const StepStatusIndicatorSettings& ChecklistsManager::GetStepIndicatorSettings(StepStatus status) const {
  switch (status) {
    case StepStatus::Red:
      return settingsRed_;
    case StepStatus::Orange:
      return settingsOrange_;
    case StepStatus::Green:
      return settingsGreen_;
    default:
      return settingsUndefined_;
  }
}

void ChecklistsManager::ShowPanel() {
  if (!checklistsPanel_->IsShowing()) checklistsPanel_->ShowPanel();
}

void ChecklistsManager::ShowError(const std::string& title, const std::string& message) {
  ShowPanel();
  errorPanelVM_->ShowError(title, message);
}

void ChecklistsManager::SwitchToolsOff() {
  for (InteractionMenuToggle* toggle : {pinToggle_, partSelectToggle_})
    if (toggle) toggle->SetToggleState(false, false);
}

void ChecklistsManager::SetInterfaceState(State state) {
  currentInterfaceState_ = state;
  SwitchToolsOff();
  checklistIdentifierSelectionPanel_->Owner().SetActive(state == SelectChecklistIdentifier);
  checklistInstanceSelectionPanel_->Owner().SetActive(state == SelectChecklistInstance);
  checklistOverviewPanel_->Owner().SetActive(state == ChecklistOverview);
  checklistStepPanel_->Owner().SetActive(state == StepDetails);
  backButton_->SetActive(isHost_ &&
                         (state == SelectChecklistInstance || state == ChecklistOverview || state == StepDetails));
  for (InteractionMenuToggle* toggle : {pinToggle_, partSelectToggle_})
    toggle->Owner().SetActive(isHost_ && state == StepDetails);
  if (state != Undefined) titleText_->SetText(TitleOf(state));
  InterfaceStateChanged(state);
}

void ChecklistsManager::DisplayChecklistOverview(bool isHostNewInstance) {
  SetInterfaceState(ChecklistOverview);
  checklistOverviewPanel_->DisplayOverview(currentChecklist_, isHostNewInstance);
}

void ChecklistsManager::DisplayChecklistStepDetails(Step step) {
  const int index = GetStepIndex(*step);
  if (index < 0) return;
  SetInterfaceState(StepDetails);
  checklistStepPanel_->DisplayChecklist(currentChecklist_, index);
}

void ChecklistsManager::OnBackButtonPressed() {
  switch (currentInterfaceState_) {
    case SelectChecklistInstance:
      return SetInterfaceState(SelectChecklistIdentifier);
    case ChecklistOverview:
      return ExitChecklist();
    case StepDetails:
      SetInterfaceState(ChecklistOverview);
      checklistOverviewPanel_->RefreshPreviewRows();
      return NetworkSendChecklistStepChanged(-1);
    default:
      Log::Error("Back button pressed with no state to return to");
  }
}

// The presenter's choices ---------------------------------------------------------------------------------

void ChecklistsManager::ChecklistIdentifierSelected(ChecklistIdentifier identifier) {
  Log::Info("{} Checklist selected with ID = {}", identifier.Name, identifier.Id.ToText());
  currentIdentifier_ = identifier;
  openChecklistQDVM_->Show(
      "Do you want to start a new Checklist, or open a previously saved Checklist?", Buttons::All,
      [this, id = identifier.Id] { Run(AcquireChecklistFile(false, id)); },
      [this] { Run(DisplayChecklistInstancesSelection()); });
  openChecklistQDVM_->SetTitleText(DecodedHtml(identifier.Name));
}

void ChecklistsManager::ChecklistInstanceIdentifierSelected(const ChecklistInstanceIdentifier& instance) {
  storedDate_ = instance.ModifiedDate;
  Run(AcquireChecklistFile(true, instance.Id));
}

void ChecklistsManager::AdhocModeSelected() {
  currentIdentifier_.reset();
  openChecklistQDVM_->Show(
      "Do you want to start a new Ad-Hoc Checklist, or open a previously saved Ad-Hoc Checklist?", Buttons::All,
      [this] { EnterAdhocCreationMode(); }, [this] { Run(DisplayChecklistInstancesSelection()); });
  openChecklistQDVM_->SetTitleText("Ad-Hoc Checklists");
}

void ChecklistsManager::SetAdhocMode(bool isOn) {
  isAdhocCreationMode_ = isOn;
  AdhocCreationModeChanged(isOn);
}

void ChecklistsManager::EnterAdhocCreationMode() {
  Log::Warning("Entering Adhoc Creation Mode");
  SetAdhocMode(true);
  isFirstCheckout_ = false;
  currentChecklist_ = std::make_shared<Checklist>();
  currentChecklist_->InitialiseAsAdhoc();
  currentChecklist_->Steps.push_back(GetDefaultAdhocStep());
  DisplayChecklistOverview(isHost_);
  checklistStepPanel_->ResetInterface();
  NetworkSendChecklistLoad(true, {});
}

void ChecklistsManager::ExitChecklist() {
  if (!currentChecklist_ || work_.IsRunning()) return;
  const CommentDraft* comment = CommentsManager::Instance ? CommentsManager::Instance->Draft() : nullptr;
  if (comment && comment->onUploaded)
    return ShowError("Checklist", "You are making a comment for one of its steps. Upload or discard it first.");
  Log::Info("Exiting out of Checklist - ChecklistModified = {}",
            TrueOrFalse(currentChecklist_->GetChecklistModifiedStatus()));
  Log::Info("Exiting out of Checklist - IsFirstCheckout = {}", TrueOrFalse(isFirstCheckout_));
  if (checklistOverviewPanel_->ChecklistNewNameRequired()) return DeleteChecklistInstanceAndReturn();

  const char* question = isFirstCheckout_ ? "Do you want to save this Checklist to the server?"
                                          : "Do you want to save the changes to this Checklist?";
  ShowPanel();
  saveChecklistQDVM_->Show(
      question, Buttons::All, [this] { SaveChecklistAndReturn(); },
      [this] { isFirstCheckout_ ? DeleteChecklistInstanceAndReturn() : ReturnToChecklistSelection(false); });
}

void ChecklistsManager::ReturnToChecklistSelection(bool refresh) {
  Log::Info("Returned to checklist selection from checklist overview");
  SetInterfaceState(SelectChecklistIdentifier);
  currentChecklist_ = nullptr;
  isUnidentified_ = false;
  NetworkSendChecklistDestroy();
  if (refresh) Run(RefreshAvailableChecklists());
}

// Also ends its open questions, running work and queued edits.
void ChecklistsManager::DropChecklist() {
  work_.Stop();
  for (QuestionDialogViewModel* dialog : {openChecklistQDVM_, saveChecklistQDVM_})
    if (dialog->Owner().IsActive()) dialog->Cancel();
  currentChecklist_ = nullptr;
  currentIdentifier_.reset();
  isUnidentified_ = false;
  lateUserJoinChecklistStep_.reset();
  lateUserJoinChecklistModifications_.clear();
}

// Steps ---------------------------------------------------------------------------------------------------

ChecklistsManager::Step ChecklistsManager::GetDefaultAdhocStep() const {
  const auto step = std::make_shared<ChecklistStep>();
  step->InitialiseAsAdhoc(currentChecklist_);
  return step;
}

int ChecklistsManager::GetStepIndex(const ChecklistStep& step) const {
  return currentChecklist_ ? currentChecklist_->IndexOf(step) : -1;
}

void ChecklistsManager::AddNewStepAtEnd(Step step) {
  AddNewStepAtIndex(std::move(step), currentChecklist_->StepCount());
}

void ChecklistsManager::AddNewStepAtIndex(Step step, int index) {
  if (index < 0 || index > currentChecklist_->StepCount()) return Log::Error("Can not add step at index: {}", index);
  currentChecklist_->Steps.insert(currentChecklist_->Steps.begin() + index, step);
  StepAdded(step);
  NetworkSendModification({index, ChecklistModificationType::ChecklistStepAdded, ""});
}

void ChecklistsManager::RemoveStepAtIndex(int index) {
  if (index < 0 || index >= currentChecklist_->StepCount())
    return Log::Error("Can not remove step at index: {}", index);
  currentChecklist_->Steps.erase(currentChecklist_->Steps.begin() + index);
  StepRemoved();
  NetworkSendModification({index, ChecklistModificationType::ChecklistStepRemoved, ""});
}

void ChecklistsManager::OnNewComponentInstanceAdded(int instanceId) {
  if (currentChecklist_) currentChecklist_->NotifyComponentInstanceAvailable(instanceId);
}

}  // namespace brindlow
