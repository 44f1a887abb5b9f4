/*
 * Runs the floating panel as a set of pages, with one state naming the current page. The simple
 * display methods just set that state, and the two start page buttons call the display method of
 * their page. Motion analysis and animations follow one pattern: an enter method prepares the page
 * and then switches the state, and an exit method goes through the shared LeaveModePage. The
 * animation controls stand apart, as they open over the current page and leave the state alone.
 */
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "layoutmodel/paths/PathAnalysisDefinition.h"
#include "ui/panels/BasePanelBehaviour.h"

namespace engine {
class UiText;
}

namespace brindlow {

// Declarations are enough here, as the header names these classes only through pointers,
// references and smart pointers. A source file that calls into one includes its header, as
// PathAnalysisPanelModes.cpp does for the mode pages.
class ButtonBehaviour;
class MessagePanelViewModel;
class PathAnalysisCMAModeInterface;
class PathAnalysisColorPickerPanel;
class PathAnalysisInstanceSelection;
class PathAnalysisManager;
class PathAnalysisOrthogAnimControlInterface;
class PathAnalysisOrthogAnimModeInterface;
class PathAnalysisOverviewInterface;
class PathAnalysisPageMonitorRecording;
class PathAnalysisPageStartRecording;
class PathAnalysisPageVideoOptions;
class PathAnalysisVideoRecordingBlockingPanel;
class PathRecorderGroup;
class PathRecordingManager;

// Exactly one value is current at a time, and methods branch on it. A new value needs a look at
// LeaveModePage, which would send it to mode selection, and at BackFromModePage, which would take
// it for the animation page.
enum class InterfaceState {
  SelectMode,
  SelectPathAnalysisInstance,
  PathOverview,
  NoHostSelectedPath,
  StartRecording,
  RecordingInProgress,
  RecordingCompleted,
  CMASetUp,
  OrthogAnimSetup,
  Undefined,
};

// The floating panel of path analysis. It shows the page of its state, titles it and decides where Back leads.
class PathAnalysisPanel : public BasePanelBehaviour {
  RECORD(PathAnalysisPanel);

 public:
  using Group = std::shared_ptr<PathRecorderGroup>;

  void Initialise(PathAnalysisManager* manager, PathRecordingManager* recordingManager);  // once
  void DestroyPanel() override;

  InterfaceState CurrentInterfaceState() const { return currentInterfaceState_; }
  void SetInterfaceState(InterfaceState state);
  void SetPanelTitleText(const std::string& title);
  void SetPanelTitleColor(const engine::Color& colour);

  QuestionDialogViewModel* QuestionDialog() const { return questionDialog_; }
  MessagePanelViewModel* MessagePanel() const { return messagePanel_; }
  ProgressPanelViewModel* ProgressPanel() const { return progressPanel_; }
  ErrorPanelViewModel* ErrorPanel() const { return errorPanel_; }
  PathAnalysisOverviewInterface* OverviewPage() const { return overviewPage_; }
  PathAnalysisPageVideoOptions* VideoOptionsPanel() const { return videoOptionsPanel_; }
  PathAnalysisColorPickerPanel* ColorPickerPanel() const { return colorPickerPanel_; }

  // Changes the state without asking whether a recording is running; LeaveModePage makes that
  // check before it calls this.
  void DisplayModeSelection() { SetInterfaceState(InterfaceState::SelectMode); }
  void DisplayStartRecordingInterface();
  void DisplayStartRecordingInterfaceForCMAMode();
  void DisplayCorrectStartRecordingInterface();  // the variant that was shown last
  void DisplayRecordingInProgressInterface(Group group);
  void DisplayRecordingCompletedInterface(Group group);  // nothing without a group, or while its video is captured
  void DisplayInstanceSelection();
  void DisplayPathAnalysisOverview(std::shared_ptr<PathAnalysisDefinition> definition, bool postRecordingVideo);
  void DisplayMultiplePathAnalysisOverviews(PathAnalysisDefinitionList definitions);
  void ReturnToMultiplePathOverview();
  void BackFromNewRecordingAction();  // drops the recording and its video
  void OnNewRecordingSaved();
  void LeaveFinishedRecording();

  void ShowVideoOptionsPanel();
  void SetCurrentlyRecordingVideoBlockingPanelActive(bool isActive);
  void SetCurrentlyRecordingVideoBlockingPanelProgress(float progress);
  void SetCurrentlyRecordingVideoBlockingPanelDuration(double seconds);

  void OnRecordNewPathButtonPressed() { DisplayStartRecordingInterface(); }
  void OnReviewPathsButtonPressed() { DisplayInstanceSelection(); }
  void OnPageBackButtonPressed();

  // Motion analysis and animations (PathAnalysisPanelModes.cpp) ---------------------------------------------
  PathAnalysisCMAModeInterface* CMAPage() const;
  // Asks the analysis manager to enter its mode and changes no page itself; the switch of page is
  // in EnterCMAOverrideMode.
  void OnEnterComponentManipulationAnalysisModeButtonPressed();
  void OnEnterOrthogonalAnimationModeButtonPressed();
  // Switches the state alone. EnterCMAOverrideMode puts the page back to its initial view before
  // it calls this.
  void DisplayCMAInterface() { SetInterfaceState(InterfaceState::CMASetUp); }
  void EnterCMAOverrideMode();
  // Leads to mode selection, except while a recording is running or finished and waiting, when the
  // state stays as it is.
  void ExitCMAOverrideMode() { LeaveModePage(); }
  void DisplayOrthogonalAnimationInterface() { SetInterfaceState(InterfaceState::OrthogAnimSetup); }
  void EnterOrthogonalAnimationMode();
  void ExitOrthogonalAnimationMode() { LeaveModePage(); }
  void DisplayOrthogonalControlsInterface();  // on top of the current page
  // Does nothing if the controls are not open, so it can be called without asking first.
  void CloseOrthogonalControlsInterface();
  void SetGrabModeToggleVisibility(bool isVisible);

 protected:
  void OnInteractionMenuOverrideStateChanged(InteractionMenuOverrideState state) override;

 private:
  void ShowPageOf(InterfaceState state);
  void OnRecorderGroupStopped(Group group, bool isCancelled);
  void OnHostStatusChanged(bool isHost);
  void OnLayoutSaveCompleted();
  void BackFromOverview();
  void BackFromStartRecording();
  void AskToKeep(const std::string& question);

  void InitialiseModes();
  void LeaveModePage();
  void BackFromModePage();
  // False also when there is no animation manager at all.
  bool HasAnimations() const;

  // Set in the scene.
  engine::Ref<engine::UiText> pageTitleText_;
  engine::Ref<engine::SceneObject> pageBackButton_, modeSelectionPage_, tabletopBlockingOverlay_;
  std::vector<engine::Ref<engine::SceneObject>> notHostBlockingOverlays_;
  engine::Ref<ButtonBehaviour> recordNewPathButton_, componentMotionAnalysisButton_, componentAnimationsButton_;
  engine::Ref<PathAnalysisPageStartRecording> startRecordingPage_;
  engine::Ref<PathAnalysisPageMonitorRecording> recordingInProgressPage_;
  engine::Ref<PathAnalysisInstanceSelection> instanceSelectionPage_;
  engine::Ref<PathAnalysisOverviewInterface> overviewPage_;
  // Plain scene objects: the modes code looks up the interface component on them at each use, so
  // each page must carry its own. The controls page has no InterfaceState and is switched on and
  // off directly.
  engine::Ref<engine::SceneObject> cmaPage_, orthogAnimSetupPage_, orthogAnimControlsPage_;
  engine::Ref<engine::SceneObject> animationsViewButton_, grabModeToggle_;
  engine::Ref<QuestionDialogViewModel> questionDialog_;
  engine::Ref<MessagePanelViewModel> messagePanel_;
  engine::Ref<ProgressPanelViewModel> progressPanel_;
  engine::Ref<ErrorPanelViewModel> errorPanel_;
  // Works out the elapsed time from the duration it was given before, so the duration has to reach
  // it ahead of the progress.
  engine::Ref<PathAnalysisVideoRecordingBlockingPanel> videoRecordingBlockingPanel_;
  engine::Ref<PathAnalysisPageVideoOptions> videoOptionsPanel_;
  engine::Ref<PathAnalysisColorPickerPanel> colorPickerPanel_;

  engine::Ref<PathAnalysisManager> manager_;
  engine::Ref<PathRecordingManager> recordingManager_;
  // Undefined until a state is first set. Leaving a mode page in that condition leads to mode
  // selection, as it is neither of the two recording states.
  InterfaceState currentInterfaceState_ = InterfaceState::Undefined;
};

}  // namespace brindlow
