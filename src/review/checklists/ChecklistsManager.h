#pragma once

#include <filesystem>
#include <optional>

#include "engine/core/Event.h"
#include "engine/core/Routine.h"
#include "review/checklists/Checklist.h"
#include "review/checklists/StepStatusIndicatorSettings.h"
#include "shell/InteractionMenuMode.h"
#include "shell/UnsavedWork.h"
#include "web/records/Checklists.h"
#include "web/Reply.h"

namespace engine {
class CanvasGroup;
class UiText;
}  // namespace engine

namespace brindlow {

class ChecklistIdentifierSelectionPanel;
class ChecklistInstanceSelectionPanel;
class ChecklistOverviewPanel;
class ChecklistPinManager;
class ChecklistsPanel;
class ChecklistStepPanel;
class ErrorPanelViewModel;
class InteractionMenuToggle;
class ProgressPanelViewModel;
class QuestionDialogViewModel;

enum class ChecklistInterfaceState {
  SelectChecklistIdentifier,
  SelectChecklistInstance,
  ChecklistOverview,
  StepDetails,
  NoHostChecklist,
  Undefined
};

// Owns the open checklist of a layout session. The presenter opens, edits and saves it; every change is reported
// here and passed on to the pages, the pins and the other users, whose managers apply it to their own copy.
class ChecklistsManager : public engine::Component {
  RECORD(ChecklistsManager);

 public:
  using State = ChecklistInterfaceState;
  using Step = Checklist::Step;
  static inline engine::Ref<ChecklistsManager> Instance;

  engine::Event<State> InterfaceStateChanged;
  engine::Event<Step> CurrentStepChanged, StepEdited, StepAdded;
  engine::Event<> StepRemoved;
  engine::Event<bool> HostStatusChanged, AdhocCreationModeChanged;

  const std::shared_ptr<Checklist>& CurrentChecklist() const { return currentChecklist_; }
  State InterfaceState() const { return currentInterfaceState_; }
  bool IsHost() const { return isHost_; }
  bool CanAuthor() const { return isHost_ && isAdhocCreationMode_; }  // add steps and edit their texts
  bool HasUnsavedChecklist() const { return currentChecklist_ && currentChecklist_->HasUnsavedChanges(); }
  const StepStatusIndicatorSettings& GetStepIndicatorSettings(StepStatus status) const;
  ChecklistsPanel* Panel() const { return checklistsPanel_; }
  void SetModeActiveState(bool isActive);  // the panel is shown or hidden
  void ShowError(const std::string& title, const std::string& message);

  // Pages ---------------------------------------------------------------------------------------------------
  void SetInterfaceState(State state);
  void DisplayChecklistOverview(bool isHostNewInstance);
  void DisplayChecklistStepDetails(Step step);
  void OnBackButtonPressed();

  // The presenter's choices -----------------------------------------------------------------------------------
  void ChecklistIdentifierSelected(ChecklistIdentifier identifier);
  void ChecklistInstanceIdentifierSelected(const ChecklistInstanceIdentifier& instance);
  void AdhocModeSelected();
  void ExitChecklist();
  void ReturnToChecklistSelection(bool refresh);  // drops the open checklist

  // Calls to the platform (ChecklistsManagerPlatformCalls.cpp) ------------------------------------------------
  // The pages take no input meanwhile.
  void SaveChecklistAndReturn();  // stays on the checklist when the save fails
  void DeleteChecklistInstanceAndReturn();
  // Among the saved instances of the chosen template. No answer comes when the checklist is closed first.
  void CheckNewInstanceNameIsUnique(std::string name, std::function<void(bool)> onAnswer);

  // Steps -----------------------------------------------------------------------------------------------------
  Step GetDefaultAdhocStep() const;
  int GetStepIndex(const ChecklistStep& step) const;  // -1: not in the open checklist
  void AddNewStepAtEnd(Step step);
  void AddNewStepAtIndex(Step step, int index);
  void RemoveStepAtIndex(int index);

  // Changes (ChecklistsManagerNetworkSync.cpp) ----------------------------------------------------------------
  // Reported by the records and the step page. The presenter's are sent.
  void NotifyCurrentStepChanged(Step step);
  void NotifyStepEdited(const ChecklistStep& step, ChecklistModificationType type);
  void NotifyChecklistNameEdited();
  void NotifyChecklistSummaryEdited();
  void NotifyChecklistDescriptionEdited();

  // From the layout channel. Steps and edits wait while the package loads or a late joiner's state is replayed.
  void NetworkReceiveChecklistLoad(bool isInstanceLoad, const std::string& checklistID);
  void NetworkReceiveChecklistStepChange(int stepIndex);
  void NetworkReceiveChecklistStepModify(int stepIndex, int modificationType, const std::string& content);
  void NotifyLateUserJoinComplete() { ApplyLateUserJoinActions(); }

  // No caller yet.
  bool IsAdhocCreationMode() const { return isAdhocCreationMode_; }

 protected:
  void OnWake() override;
  void OnStart() override;
  void OnDestroy() override;

 private:
  class Busy;
  struct Modification {
    int stepIndex;
    ChecklistModificationType type;
    std::string content;
  };

  void Initialise();
  void RegisterUnsavedWork();
  void OnMenuModeChanged(InteractionMenuMode mode);
  void OnPresenterStateChanged(bool isHost);
  void SetHostIsViewingChecklistState(bool isViewing);
  void SwitchToolsOff();
  void ShowPanel();
  void SetAdhocMode(bool isOn);
  void EnterAdhocCreationMode();
  void DropChecklist();
  void OnNewComponentInstanceAdded(int instanceId);

  // ChecklistsManagerPlatformCalls.cpp
  void Run(engine::Routine work);  // stops the call that is still running
  engine::Routine RefreshAvailableChecklists();
  engine::Task<Reply<std::vector<ChecklistInstanceIdentifier>>> GetChecklistInstanceIdentifiersForChecklist();
  engine::Routine DisplayChecklistInstancesSelection();
  engine::Task<std::optional<SaveOutcome>> EndSaveIfNewerIsStored();
  engine::Task<std::string> SeparateFromStoredInstance();  // gives an error text, empty on success
  engine::Routine AnswerNameIsUnique(std::string name, std::function<void(bool)> onAnswer);
  engine::Routine AcquireChecklistFile(bool isInstanceLoad, engine::Guid id);
  engine::Task<std::shared_ptr<Checklist>> LoadChecklist(std::filesystem::path file, bool isInstanceLoad);
  engine::Task<std::string> CheckoutChecklistInstance(std::shared_ptr<Checklist> checklist);  // the same
  engine::Routine FollowChecklist(bool isInstanceLoad, engine::Guid id);
  engine::Routine TakeChecklistOver();
  engine::Task<std::string> IdentifyChecklist();  // the same
  void OnChecklistLoadCompleted(std::shared_ptr<Checklist> checklist, bool isFirstCheckout);
  engine::Routine SaveChecklistInstance();
  engine::Task<SaveOutcome> Save();  // and closes it
  engine::Task<SaveOutcome> SaveToLeave();
  engine::Routine DeleteChecklistInstance(engine::Guid id);

  // ChecklistsManagerNetworkSync.cpp
  void NetworkSendChecklistLoad(bool isInstanceLoad, engine::Guid checklistID);
  void NetworkSendChecklistDestroy() { NetworkSendChecklistLoad(false, {}); }
  void NetworkSendChecklistStepChanged(int stepIndex);
  void NetworkSendModification(const Modification& change);
  bool IsFollowingChecklist() const { return !isHost_ && (currentChecklist_ || work_.IsRunning()); }
  void ApplyLateUserJoinActions();
  void ApplyStepChange(int stepIndex);
  void ApplyModification(const Modification& change);

  engine::Ref<ChecklistsPanel> checklistsPanel_;
  engine::Ref<engine::SceneObject> hostNotViewingChecklistBlockingPanel_, backButton_;
  engine::Ref<engine::CanvasGroup> panelCanvasGroup_;
  engine::Ref<ChecklistPinManager> pinManager_;
  engine::Ref<engine::UiText> titleText_;
  engine::Ref<InteractionMenuToggle> pinToggle_, partSelectToggle_;
  std::string activeActionKey_;  // of the menu's toggle group, in which only one tool is on
  engine::Ref<ChecklistIdentifierSelectionPanel> checklistIdentifierSelectionPanel_;
  engine::Ref<ChecklistInstanceSelectionPanel> checklistInstanceSelectionPanel_;
  engine::Ref<ChecklistOverviewPanel> checklistOverviewPanel_;
  engine::Ref<ChecklistStepPanel> checklistStepPanel_;
  engine::Ref<ProgressPanelViewModel> progressPanelVM_;
  engine::Ref<ErrorPanelViewModel> errorPanelVM_;
  engine::Ref<QuestionDialogViewModel> openChecklistQDVM_, saveChecklistQDVM_;
  StepStatusIndicatorSettings settingsGreen_, settingsOrange_, settingsRed_, settingsUndefined_;

  std::optional<ChecklistIdentifier> currentIdentifier_;  // the chosen template; none for ad-hoc checklists
  std::shared_ptr<Checklist> currentChecklist_;
  State currentInterfaceState_ = State::Undefined;
  bool isEnabled_ = false;
  bool initialised_ = false;
  bool isHost_ = false;
  bool isFirstCheckout_ = false;  // the open checklist was made from a template, not loaded from a saved instance
  bool isAdhocCreationMode_ = false;
  bool isUnidentified_ = false;    // the open checklist was taken over, and the platform not yet asked what it is
  bool isReceiving_ = false;       // changes of another presenter are being applied
  engine::Guid followedTemplate_;  // of the checklist that another presenter has begun
  std::optional<engine::DateTime> templatesListedAt_;
  engine::DateTime storedDate_;  // the platform's, of the saved instance that was opened
  engine::RoutineHandle work_;
  std::optional<int> lateUserJoinChecklistStep_;
  std::vector<Modification> lateUserJoinChecklistModifications_;  // in arrival order
};

}  // namespace brindlow
