/*
 * Runs the path analysis panel as a state machine in which each state shows one main page. The
 * Display methods call SetInterfaceState first, which tidies up the state being left and switches
 * pages, and then fill the new page. Events from the recording manager lead to the progress page,
 * to the review of a finished recording, or back to the start page after a cancel. Going back
 * depends on the current state, and a new recording or video is put to the user as a question
 * before it is dropped. Losing the host role returns the panel to the mode selection.
 */
#include "pathanalysis/ui/PathAnalysisPanel.h"

#include "engine/data/Fields.h"
#include "engine/ui/UiText.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layout/editing/panels/UnlockPromptQuestionManager.h"
#include "media/capture/VideoCaptureManager.h"
#include "pathanalysis/display/AlternativeVideoViewIndicator.h"
#include "pathanalysis/PathAnalysisManager.h"
#include "pathanalysis/recording/PathRecorderGroup.h"
#include "pathanalysis/recording/PathRecordingManager.h"
#include "pathanalysis/ui/PathAnalysisColorPickerPanel.h"
#include "pathanalysis/ui/PathAnalysisInstanceSelection.h"
#include "pathanalysis/ui/PathAnalysisOverviewInterface.h"
#include "pathanalysis/ui/PathAnalysisPageMonitorRecording.h"
#include "pathanalysis/ui/PathAnalysisPageStartRecording.h"
#include "pathanalysis/ui/PathAnalysisPageVideoOptions.h"
#include "pathanalysis/ui/PathAnalysisVideoRecordingBlockingPanel.h"
#include "ui/feedback/ButtonBehaviour.h"
#include "ui/messages/ErrorPanelViewModel.h"
#include "ui/messages/MessagePanelViewModel.h"
#include "ui/messages/ProgressPanelViewModel.h"
#include "ui/messages/QuestionDialogViewModel.h"
#include "ui/panels/PanelPlacement.h"

namespace brindlow {

COMPONENT(PathAnalysisPanel, BASE(BasePanelBehaviour), FIELD(pageTitleText_).Required(),
          FIELD(pageBackButton_).Required(), FIELD(modeSelectionPage_).Required(),
          FIELD(tabletopBlockingOverlay_).Required(), FIELD(recordNewPathButton_).Required(),
          FIELD(componentMotionAnalysisButton_).Required(), FIELD(componentAnimationsButton_).Required(),
          FIELD(startRecordingPage_).Required(), FIELD(recordingInProgressPage_).Required(),
          FIELD(instanceSelectionPage_).Required(), FIELD(overviewPage_).Required(),
          FIELD(animationsViewButton_).Required(), FIELD(questionDialog_).Required(), FIELD(messagePanel_).Required(),
          FIELD(progressPanel_).Required(), FIELD(errorPanel_).Required(),
          FIELD(videoRecordingBlockingPanel_).Required(), FIELD(videoOptionsPanel_).Required(),
          FIELD(colorPickerPanel_).Required(), FIELD(notHostBlockingOverlays_), FIELD(cmaPage_).Required(),
          FIELD(orthogAnimSetupPage_).Required(), FIELD(orthogAnimControlsPage_).Required(),
          FIELD(grabModeToggle_).Required(), METHOD(OnRecordNewPathButtonPressed), METHOD(OnReviewPathsButtonPressed),
          METHOD(OnPageBackButtonPressed), METHOD(OnEnterComponentManipulationAnalysisModeButtonPressed),
          METHOD(OnEnterOrthogonalAnimationModeButtonPressed), METHOD(DisplayOrthogonalControlsInterface),
          METHOD(CloseOrthogonalControlsInterface))

namespace {

// None if the state doesn't change the title.
const char* TitleOf(InterfaceState state) {
  // PathOverview and RecordingCompleted share a page but not a title, so the title has to come
  // from the state.
  switch (state) {
    case InterfaceState::SelectMode:
      return "Select Mode";
    case InterfaceState::SelectPathAnalysisInstance:
      return "Select Instance";
    case InterfaceState::PathOverview:
      return "Path Analysis";
    case InterfaceState::StartRecording:
      return "Start Recording";
    case InterfaceState::RecordingInProgress:
      return "Recording in Progress";
    case InterfaceState::RecordingCompleted:
      return "Review Recorded Path";
    case InterfaceState::CMASetUp:
      return "Component Motion Analysis";
    case InterfaceState::OrthogAnimSetup:
      return "Component Animations";
    default:
      return nullptr;
  }
}

bool ShowsOverview(InterfaceState state) {
  return state == InterfaceState::PathOverview || state == InterfaceState::RecordingCompleted;
}

}  // namespace

void PathAnalysisPanel::Initialise(PathAnalysisManager* manager, PathRecordingManager* recordingManager) {
  // A set manager_ also marks the panel as initialised, so a second call doesn't subscribe the
  // handlers twice.
  if (manager_) return;
  InitialisePanel();
  OpenBesideMenu(*this);
  // Both pointers have to be set before the first page is shown, because SetInterfaceState uses
  // manager_.
  manager_ = manager;
  recordingManager_ = recordingManager;
  // Pages follow the recording manager's events and not the button presses, so a recording that
  // starts after a delay or a manipulation changes the page only when it really starts.
  recordingManager->RecorderGroupStarted.Add(this, &PathAnalysisPanel::DisplayRecordingInProgressInterface);
  recordingManager->RecorderGroupStopped.Add(this, &PathAnalysisPanel::OnRecorderGroupStopped);
  manager->HostStatusChanged.Add(this, &PathAnalysisPanel::OnHostStatusChanged);
  manager->LayoutSaveCompleted.Add(this, &PathAnalysisPanel::OnLayoutSaveCompleted);
  LayoutBehaviour::Instance->OnTabletopModeChanged.Add(
      this, [this](bool isOn) { tabletopBlockingOverlay_->SetActive(isOn); });
  // The handler above runs only on later events, so the present mode is applied once here.
  tabletopBlockingOverlay_->SetActive(LayoutBehaviour::Instance->IsTableTop());

  startRecordingPage_->Initialise();
  overviewPage_->Initialise();
  InitialiseModes();
  // Applies the present status in the same way as a later change. For a user who isn't the host it
  // already ends in the mode selection.
  OnHostStatusChanged(manager->IsHost());
  DisplayModeSelection();
}

void PathAnalysisPanel::DestroyPanel() {
  // The layout object may be gone before the panel is. If it still exists it has to drop the
  // handler, whose lambda holds a pointer to this panel.
  if (LayoutBehaviour::Instance) LayoutBehaviour::Instance->OnTabletopModeChanged.RemoveAll(this);
  BasePanelBehaviour::DestroyPanel();
}

// Pages ---------------------------------------------------------------------------------------------------

void PathAnalysisPanel::SetInterfaceState(InterfaceState state) {
  using enum InterfaceState;
  // A colour choice left open would otherwise outlive the page it was opened from.
  colorPickerPanel_->OnCancelColorPickerButtonPressed();
  // currentInterfaceState_ is still the state being left. Going from one overview to another, as
  // ReturnToMultiplePathOverview can, also exits the old one before the new one is filled.
  if (ShowsOverview(currentInterfaceState_)) {
    questionDialog_->Owner().SetActive(false);  // its answers would act on a later recording
    overviewPage_->ExitOverview();
  }
  // The flag may stay set only in PathOverview, where BackFromOverview reads it to decide whether
  // to ask about a new video.
  if (state != PathOverview) manager_->Videos().SetIsCapturingPostRecordingVideo(false);
  // From here on the new state counts, also for methods that read it while the pages are being
  // switched.
  currentInterfaceState_ = state;
  ShowPageOf(state);

  if (const char* title = TitleOf(state)) SetPanelTitleText(title);
  SetPanelTitleColor({1, 1, 1, 1});
  // A running recording can't be left with the back button; it ends through the buttons of its own
  // page.
  pageBackButton_->SetActive(state != SelectMode && state != RecordingInProgress && state != CMASetUp);
  // During a recording the toggle is shown only if the recording belongs to a CMA.
  SetGrabModeToggleVisibility(state == CMASetUp ||
                              (state == RecordingInProgress && manager_->CurrentlyManagingCMARecording()));
  // Set at every change of state, so that leaving RecordingInProgress by any way also clears it.
  if (UnlockPromptQuestionManager::Instance)
    UnlockPromptQuestionManager::Instance->SetIsRecordingPath(state == RecordingInProgress);

  // PathOverview is left out on purpose: ReturnToMultiplePathOverview enters that state and needs
  // the set of paths straight afterwards.
  if (state == SelectPathAnalysisInstance || state == RecordingCompleted) overviewPage_->ClearMultiplePathOverview();
  // BackFromStartRecording hides the external camera's indicator without changing the toggles, so
  // the handler is called by hand to show it again and to set the external view as the video type.
  if (state == StartRecording && startRecordingPage_->RecordVideoToggleValue() &&
      videoOptionsPanel_->AlternativeViewToggleValue())
    videoOptionsPanel_->OnAlternativeViewToggleValueChanged(true);
}

void PathAnalysisPanel::ShowPageOf(InterfaceState state) {
  using enum InterfaceState;
  modeSelectionPage_->SetActive(state == SelectMode);
  instanceSelectionPage_->Owner().SetActive(state == SelectPathAnalysisInstance);
  startRecordingPage_->Owner().SetActive(state == StartRecording);
  recordingInProgressPage_->Owner().SetActive(state == RecordingInProgress);
  // One page serves both the overview of a stored path and the review of a new recording.
  overviewPage_->Owner().SetActive(ShowsOverview(state));
  if (cmaPage_) cmaPage_->SetActive(state == CMASetUp);
  if (orthogAnimSetupPage_) orthogAnimSetupPage_->SetActive(state == OrthogAnimSetup);
  // Closed on every change of state, so the controls have to be opened after the state is set, not
  // before.
  CloseOrthogonalControlsInterface();
}

void PathAnalysisPanel::SetPanelTitleText(const std::string& title) {
  pageTitleText_->SetText(title);
}

void PathAnalysisPanel::SetPanelTitleColor(const engine::Color& colour) {
  pageTitleText_->SetColor(colour);
}

void PathAnalysisPanel::DisplayStartRecordingInterface() {
  SetInterfaceState(InterfaceState::StartRecording);
  // This display stores that there is no CMA link, while the CMA variant stores that there is one.
  // DisplayCorrectStartRecordingInterface keeps whichever was stored last.
  startRecordingPage_->DisplayDefault();
}

void PathAnalysisPanel::DisplayStartRecordingInterfaceForCMAMode() {
  SetInterfaceState(InterfaceState::StartRecording);
  startRecordingPage_->DisplayWithLinkedCMA();
}

void PathAnalysisPanel::DisplayCorrectStartRecordingInterface() {
  SetInterfaceState(InterfaceState::StartRecording);
  startRecordingPage_->DisplayCorrectInterface();
}

void PathAnalysisPanel::DisplayRecordingInProgressInterface(Group group) {
  SetInterfaceState(InterfaceState::RecordingInProgress);
  // The page is told whether this is a CMA recording because such a recording can't be completed
  // before its analysis is.
  recordingInProgressPage_->MonitorRecorderGroup(group, manager_->CurrentlyManagingCMARecording());
  animationsViewButton_->SetActive(HasAnimations());
}

void PathAnalysisPanel::DisplayRecordingCompletedInterface(Group group) {
  // The review waits for both the recorders and the video capture. If either is still running the
  // call changes nothing, so it has to be made again once both have ended.
  const VideoCaptureManager* capture = manager_->Videos().CurrentVideoCaptureManager();
  // A capture that has failed early leaves the recording running.
  if (!group || group->HasRecordersInProgress() || (capture && capture->IsRecording())) return;
  SetInterfaceState(InterfaceState::RecordingCompleted);
  overviewPage_->DisplayCompletedRecording(*group);
}

void PathAnalysisPanel::DisplayInstanceSelection() {
  SetInterfaceState(InterfaceState::SelectPathAnalysisInstance);
  // The list is fetched from the manager at each display, which is why OnLayoutSaveCompleted can
  // refresh it by calling this again.
  instanceSelectionPage_->DisplayInstanceSelection(manager_->GetInstanceDefinitionsToList(), false);
}

void PathAnalysisPanel::DisplayPathAnalysisOverview(std::shared_ptr<PathAnalysisDefinition> definition,
                                                    bool postRecordingVideo) {
  // The state goes first: it exits an overview that is already open, and doing so after the new
  // definition was displayed would undo the display.
  SetInterfaceState(InterfaceState::PathOverview);
  overviewPage_->DisplayPathAnalysisInstance(std::move(definition), postRecordingVideo);
}

void PathAnalysisPanel::DisplayMultiplePathAnalysisOverviews(PathAnalysisDefinitionList definitions) {
  SetInterfaceState(InterfaceState::PathOverview);
  overviewPage_->DisplayMultiplePathAnalysisInstances(std::move(definitions));
}

void PathAnalysisPanel::ReturnToMultiplePathOverview() {
  SetInterfaceState(InterfaceState::PathOverview);
  overviewPage_->ReturnToMultiplePathOverview();
}

void PathAnalysisPanel::ShowVideoOptionsPanel() {
  videoOptionsPanel_->Show();
}

void PathAnalysisPanel::SetCurrentlyRecordingVideoBlockingPanelActive(bool isActive) {
  if (videoRecordingBlockingPanel_) videoRecordingBlockingPanel_->Owner().SetActive(isActive);
}

void PathAnalysisPanel::SetCurrentlyRecordingVideoBlockingPanelProgress(float progress) {
  videoRecordingBlockingPanel_->UpdateProgress(progress);
}

void PathAnalysisPanel::SetCurrentlyRecordingVideoBlockingPanelDuration(double seconds) {
  videoRecordingBlockingPanel_->UpdateDuration(seconds);
}

// Going back ----------------------------------------------------------------------------------------------

void PathAnalysisPanel::OnPageBackButtonPressed() {
  switch (currentInterfaceState_) {
    case InterfaceState::PathOverview:
      return BackFromOverview();
    case InterfaceState::StartRecording:
      return BackFromStartRecording();
    case InterfaceState::SelectPathAnalysisInstance:
      return DisplayModeSelection();
    case InterfaceState::RecordingCompleted:
      // A finished recording isn't dropped at once; the user is asked, and
      // BackFromNewRecordingAction does the clearing.
      return AskToKeep("Do you want this Path Analysis to be saved to this Layout?");
    case InterfaceState::CMASetUp:
    case InterfaceState::OrthogAnimSetup:
      return BackFromModePage();
    default:
      // SelectMode and RecordingInProgress end here; SetInterfaceState hides their back button.
      return;
  }
}

void PathAnalysisPanel::BackFromOverview() {
  // A newly captured video comes first, because going back would lose the chance to ask about it.
  // Next comes a single path opened from a set: with three paths compared and one of them opened,
  // the first press returns to the three and the second to the instance list.
  if (manager_->Videos().IsCapturingPostRecordingVideo())
    AskToKeep("Do you want the newly recorded Video to be saved?");
  else if (!overviewPage_->CurrentPathAnalysisDefinitions().empty() && !overviewPage_->IsInMultiplePathOverview())
    ReturnToMultiplePathOverview();
  else
    DisplayInstanceSelection();
}

void PathAnalysisPanel::BackFromStartRecording() {
  // The indicator can still be visible here, because closing the video options before a recording
  // leaves it up.
  if (AlternativeVideoViewIndicator* indicator = videoOptionsPanel_->CurrentAlternativeViewIndicator())
    indicator->Owner().SetActive(false);
  // With the CMA mode active the start page was a step within that mode, so the user returns to
  // its page and the manager is told.
  if (!manager_->CMAModeActive()) return DisplayModeSelection();
  DisplayCMAInterface();
  manager_->BackFromCMAStartRecordingRequested();
}

void PathAnalysisPanel::AskToKeep(const std::string& question) {
  // Nothing is cleared here; that is left to the callback, which the overview page receives
  // together with the question.
  overviewPage_->PageBackRequested(question, [this] { BackFromNewRecordingAction(); });
}

void PathAnalysisPanel::BackFromNewRecordingAction() {
  // The recorder group and the video capture are both dropped before the page changes, so neither
  // is left over for the next recording.
  recordingManager_->ClearCurrentRecorderGroup();
  manager_->Videos().DestroyCurrentVideoCaptureManager();
  LeaveFinishedRecording();
}

void PathAnalysisPanel::OnNewRecordingSaved() {
  // Saving here only requests it; the recording is kept for good when the layout is saved, hence
  // the message.
  messagePanel_->ShowMessage("Recording Save Requested",
                             "Path Analysis Recordings are saved when their related Layout is saved. Please save the "
                             "Layout to ensure this recording is retained.");
  LeaveFinishedRecording();
}

// Called twice if the user answers the question before going back with Yes.
void PathAnalysisPanel::LeaveFinishedRecording() {
  // A CMA recording is handed back to the manager, which continues its own flow. If the CMA mode
  // is active but no CMA recording is being managed, nothing happens and the page stays; otherwise
  // the mode selection is shown.
  if (manager_->CurrentlyManagingCMARecording())
    manager_->BackFromCompletedCMARecording();
  else if (!manager_->CMAModeActive())
    DisplayModeSelection();
}

// Events --------------------------------------------------------------------------------------------------

void PathAnalysisPanel::OnRecorderGroupStopped(Group group, bool isCancelled) {
  // After a cancel the start page returns with the CMA link it had before.
  if (isCancelled)
    DisplayCorrectStartRecordingInterface();
  else
    DisplayRecordingCompletedInterface(group);
}

void PathAnalysisPanel::OnLayoutSaveCompleted() {
  // The list is rebuilt only while it is showing; on other pages a refresh would pull the user
  // away to the list.
  if (currentInterfaceState_ == InterfaceState::SelectPathAnalysisInstance) DisplayInstanceSelection();
}

void PathAnalysisPanel::OnHostStatusChanged(bool isHost) {
  // Starting a recording, a motion analysis or an animation is left to the host.
  for (ButtonBehaviour* button : {recordNewPathButton_, componentMotionAnalysisButton_, componentAnimationsButton_})
    button->SetInteractable(isHost);
  for (engine::SceneObject* overlay : notHostBlockingOverlays_) overlay->SetActive(!isHost);
  // A user who becomes host while viewing a single path gets the video options at once, without
  // reopening the overview. An overview of several paths doesn't get them.
  if (isHost && currentInterfaceState_ == InterfaceState::PathOverview && !overviewPage_->IsInMultiplePathOverview())
    overviewPage_->VideoOptionsButton()->SetActive(true);
  instanceSelectionPage_->UpdateDeleteModeUI();
  if (isHost) return;
  questionDialog_->Owner().SetActive(false);  // only the presenter may answer it
  // The video options are a panel of their own that ShowPageOf doesn't switch, so they have to be
  // closed here.
  videoOptionsPanel_->Owner().SetActive(false);
  DisplayModeSelection();
}

// The set-up modes block all panels except this one, from which they are used. If it is already showing it is left
// alone, because showing it again would move it.
void PathAnalysisPanel::OnInteractionMenuOverrideStateChanged(InteractionMenuOverrideState state) {
  // The block is lifted for every state, None included; showing the panel is limited to the set-up
  // modes.
  SetPanelTemporaryBlockStatus(false);
  if (state != InteractionMenuOverrideState::None && !IsShowing()) SetPanelIsShowing(true);
}

}  // namespace brindlow
