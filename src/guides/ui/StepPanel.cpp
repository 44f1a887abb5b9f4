/*
 * Shows the current step and passes button presses on to the systems behind them. As a monitor of
 * the StepTracker, the panel writes texts, controls and action counts when a step loads, and ends
 * editing when it unloads. Author mode swaps the two description labels for input fields, and
 * editedStep_ names the step under which their text is stored. Other code supplies the action of
 * the next button and switches the optional buttons.
 */
#include "guides/ui/StepPanel.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiText.h"
#include "guides/author/settings/SettingsPanel.h"
#include "guides/hands/GuidesGrabBehaviour.h"
#include "guides/model/DifficultyManager.h"
#include "guides/model/GuideData.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesManager.h"
#include "guides/model/GuidesSettings.h"
#include "guides/model/playback/AutoPlaybackManager.h"
#include "guides/model/ProgressTracker.h"
#include "guides/model/StepTracker.h"
#include "guides/objects/GuideModelsManager.h"
#include "guides/objects/GuidesGhost.h"
#include "guides/objects/TetherSphere.h"
#include "guides/ui/camera/CameraSystem.h"
#include "guides/ui/comments/GuidesCommentsPanel.h"
#include "guides/ui/GuidesUI.h"
#include "guides/ui/LabelsPanel.h"
#include "guides/ui/OutlinePanelViewModel.h"
#include "guides/ui/QuitGuidePanel.h"
#include "ui/keyboard/InputFieldSelectBehaviour.h"
#include "ui/messages/ErrorPanelViewModel.h"
#include "web/PreferenceManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(StepPanel, FIELD(stepPanelObj_).Required(), FIELD(taskIndicator_).Required(),
          FIELD(stepIndicator_).Required(), FIELD(taskDescription_).Required(), FIELD(stepString_).Required(),
          FIELD(actionsText_).Required(), FIELD(modeIndicator_).Required(), FIELD(taskInputField_).Required(),
          FIELD(stepInputField_).Required(), FIELD(stepIsCriticalToggle_).Required(),
          FIELD(stepIsCriticalToggleOutlineObject_).Required(), FIELD(selectionModeToggle_).Required(),
          FIELD(miscMenu_).Required(), FIELD(miscMenuToggle_).Required(), FIELD(textAlignmentButtons_).Required(),
          FIELD(previousStepButton_).Required(), FIELD(nextStepButton_).Required(),
          FIELD(authorOperatorModeToggle_).Required(), FIELD(settingsButton_).Required(),
          FIELD(cameraViewButton_).Required(), FIELD(labelsButton_).Required(), FIELD(commentsButton_).Required(),
          FIELD(animationButton_).Required(), FIELD(autoPlaybackButton_).Required(),
          FIELD(resetTetherButton_).Required(), FIELD(generateTetherButton_).Required(),
          FIELD(toolsPanelButton_).Required(), FIELD(toolsButton_).Required(), FIELD(errorPanelVM_).Required(),
          METHOD(OnPreviousStepPressed), METHOD(OnNextStepPressed), METHOD(ToggleSelectionMode), METHOD(ToggleMiscMenu),
          METHOD(SetStepAsCritical), METHOD(AlignText), METHOD(OnToggleModePressed), METHOD(OnCameraButtonPressed),
          METHOD(OnGenerateTetherButtonPressed), METHOD(OnResetTetherButtonPressed),
          METHOD(OnAutoPlaybackButtonPressed), METHOD(OnCommentsButtonPressed), METHOD(OnLabelsButtonPressed),
          METHOD(OnSettingsButtonPressed), METHOD(OnQuitButtonPressed), METHOD(UpdateTaskAndStepDescriptions))

namespace {

constexpr float kActionsDelay = 0.1f;

GuidesManager& Session() {
  return *GuidesManager::Instance;
}

StepTracker& Steps() {
  return *StepTracker::Instance;
}

// Kinds of action that the step doesn't require are left out. With 1 of 2 ghosts hit, no
// selections and 0 of 1 tools used, the text is "1/2 ghosts.  0/1 tools."
std::string ActionsRequiredText(const ProgressTracker& progress) {
  std::string text;
  const auto append = [&](size_t done, size_t required, std::string_view what) {
    if (required > 0) text += fmt::format("{}{}/{} {}.", text.empty() ? "" : "  ", done, required, what);
  };
  append(progress.GhostsHitThisStep(), progress.GhostsRequiredThisStep(), "ghosts");
  append(progress.SelectionsHitThisStep(), progress.SelectionsThisStep().size(), "selections");
  append(progress.ToolActivatorsHitThisStep(), progress.ToolActivatorsThisStep().size(), "tools");
  return text.empty() ? "No actions required on this step." : text;
}

}  // namespace

// Hiding the panel writes nothing, so this needs no loaded step. Monitoring starts last, when the
// optional buttons are already off, so the setup can't undo what a loading step has switched on.
void StepPanel::OnStart() {
  SetStepPanelActive(false);
  ToggleMiscMenu(false);
  SetResetTetherButtonActive(false);
  SetGenerateTetherButtonActive(false);
  SetSelectModeToggleActive(false);
  SetToolPanelButtonActive(false);
  Steps().StartMonitoring(this);
}

void StepPanel::LoadAStep(Guid stepId) {
  WriteCurrentStep(stepId);
}

void StepPanel::UnloadAStep(Guid) {
  // Editing ends while editedStep_ still names the step being left.
  EndEditing();
  SetToolPanelButtonActive(false);
  SetSelectModeToggleActive(false);
}

// Writing ---------------------------------------------------------------------------------------------

void StepPanel::SetStepPanelActive(bool isActive) {
  // Written before it is shown, so the panel doesn't appear with the text of an earlier step.
  if (isActive) WriteCurrentStep(Steps().CurrentStep());
  stepPanelObj_->SetActive(isActive);
}

void StepPanel::WriteCurrentStep(Guid stepId) {
  // Writing a step in author mode turns selection off. In the other modes the user's choice is
  // kept.
  if (Session().IsAuthorMode()) ToggleSelectionMode(false);
  WriteTexts(stepId);
  ShowControls(stepId);
  WriteActionsRequiredPanel();
}

// Can be called when no guide is running: nothing happens unless the panel and the tracker exist
// and a step is loaded.
void StepPanel::RewriteLoadedStep() {
  StepPanel* panel = GuidesUI::StepPanel();
  if (panel && StepTracker::Instance && Steps().IsStepLoaded()) panel->WriteCurrentStep(Steps().CurrentStep());
}

void StepPanel::WriteTexts(Guid stepId) {
  const bool isAuthor = Session().IsAuthorMode();
  // Indices count from 0 and the display from 1, so index 2 reads "Step 3".
  const std::string stepNumber = fmt::format("Step {}", Steps().CurrentStepIndex() + 1);
  taskIndicator_->SetText(fmt::format("Task {}", Steps().CurrentTaskIndex() + 1));
  stepIndicator_->SetText(stepNumber);

  // An author always gets the real text: what the field holds is stored.
  const bool hidesText = DifficultyManager::Instance->IsLevel4() && !isAuthor;
  taskDescription_->SetText(GuideData().GetTaskDescription(stepId));
  // At level 4 anyone but an author sees just the step number here, while the task description
  // stays readable.
  stepString_->SetText(hidesText ? stepNumber : GuideData().GetStepDescription(stepId));
  taskInputField_->SetTextQuietly(taskDescription_->Text());
  stepInputField_->SetTextQuietly(stepString_->Text());
  // Outside author mode the empty Guid makes UpdateTaskAndStepDescriptions return at once.
  // Otherwise the "Step 3" that level 4 puts into the field could be stored over the real
  // description.
  editedStep_ = isAuthor ? stepId : Guid();

  // The labels and the fields share one condition, so just one of the two pairs is active.
  for (UiText* label : {taskDescription_, stepString_}) label->Owner().SetActive(!isAuthor);
  for (InputField* field : {taskInputField_, stepInputField_}) field->Owner().SetActive(isAuthor);
  ShowAlignment(GuideData().GetStepAlignment(stepId));
}

void StepPanel::ShowControls(Guid stepId) {
  const bool isAuthor = Session().IsAuthorMode();
  const bool isCritical = GuideData().StepIsCritical(stepId);
  stepIsCriticalToggle_->Owner().SetActive(isAuthor);
  stepIsCriticalToggle_->SetOnQuietly(isCritical);
  stepIsCriticalToggleOutlineObject_->SetActive(isCritical);
  textAlignmentButtons_->SetActive(isAuthor && GuidesSettings::Instance->ShowTextAlignmentOptions());

  // Shown to an author and in the author's test, so that there is a way back from the test; an
  // operator doesn't get it.
  authorOperatorModeToggle_->Owner().SetActive(!Session().IsOperatorMode());
  modeIndicator_->SetText(isAuthor ? "Swap to Operator Mode" : "Swap to Author Mode");
  // Going back is off on the first step and during playback. SetStepButtonsEnabled applies the
  // same two rules, and the two places have to agree.
  previousStepButton_->SetInteractable(!Steps().IsFirstStep() && !AutoPlaybackManager::IsOn());

  toolsButton_->SetActive(!isAuthor);
  cameraViewButton_->SetActive(!isAuthor);
  autoPlaybackButton_->SetActive(isAuthor);
  commentsButton_->SetActive(GuidesUI::CommentsPanel() != nullptr);
  settingsButton_->SetActive(GuidesUI::SettingsPanel()->ShouldShowSettingsPanelButton());
  labelsButton_->SetActive(LabelsPanel::Instance->ShowLabelPanelButton() &&
                           PreferenceManager::Instance().GuidesLabelsEnabled());
  // Passing false doesn't force the button off: it stays on while a model with an animation is
  // visible.
  SetAnimationButtonActive(false);
}

void StepPanel::ShowAlignment(StepAlignment alignment) {
  using enum StepAlignment;
  // Justified text falls through to TopLeft, and the loop below then switches justification on.
  // Any other alignment switches it off again.
  const Align place = alignment == Center ? Align::Top : alignment == Right ? Align::TopRight : Align::TopLeft;
  // The label and the input field get the same alignment, so an author sees the step laid out as
  // an operator will.
  for (UiText* text : {stepString_.Get(), stepInputField_->ShownText()}) {
    text->SetAlignment(place);
    text->SetJustified(alignment == Justified);
  }
}

void StepPanel::WriteActionsRequiredPanel() {
  // The counts are read when the delay is over, not when the call is made. The guide may have been
  // closed in between, hence the check before the progress is touched.
  CallAfter(kActionsDelay, [this] {
    if (Session().HasGuideData()) actionsText_->SetText(ActionsRequiredText(Session().ProgressTracker()));
  });
}

// What other parts switch -----------------------------------------------------------------------------

void StepPanel::SetNextStepButtonFunction(std::function<void()> action, std::string text, bool isActive) {
  // The action is stored even if the button is hidden, and it stays in place until the next call
  // replaces it.
  nextStepAction_ = std::move(action);
  nextStepText_ = std::move(text);
  nextStepButton_->Owner().SetActive(isActive);
}

void StepPanel::SetStepButtonsEnabled(bool isEnabled) {
  // Enabling doesn't override the other rules: on the first step the previous button stays off
  // even when isEnabled is true.
  previousStepButton_->SetInteractable(isEnabled && !Steps().IsFirstStep() && !AutoPlaybackManager::IsOn());
  nextStepButton_->SetInteractable(isEnabled);
  authorOperatorModeToggle_->SetInteractable(isEnabled);
}

void StepPanel::SetToolPanelButtonActive(bool isActive) {
  // A request to show the button is dropped in author mode, so callers needn't check the mode
  // themselves.
  toolsPanelButton_->SetActive(isActive && !Session().IsAuthorMode());
}

void StepPanel::SetSelectModeToggleActive(bool isActive) {
  // The grab behaviour owns the state, and the toggle is matched to it before it appears.
  selectionModeToggle_->SetOnQuietly(GuidesGrabBehaviour::Instance->SelectModeEnabled());
  selectionModeToggle_->Owner().SetActive(isActive);
}

void StepPanel::SetAnimationButtonActive(bool isActive) {
  const GuideModelsManager* models = GuideModelsManager::Instance;
  animationButton_->SetActive(isActive || (models && !models->VisibleAnimationModels.empty()));
}

void StepPanel::SetResetTetherButtonActive(bool isActive) {
  resetTetherButton_->SetActive(isActive);
}

void StepPanel::SetGenerateTetherButtonActive(bool isActive) {
  generateTetherButton_->SetActive(isActive);
}

void StepPanel::ShowErrorPanel(const std::string& title, const std::string& message, std::function<void()> onClose) {
  errorPanelVM_->ShowError(title, message, std::move(onClose));
}

// Opens no panel and doesn't use the text: the wrong action is reported to the ProgressTracker as
// a failed requirement.
void StepPanel::ShowIncorrectActionPanel(const std::string&) {
  Session().ProgressTracker().RequirementFailed(true);
}

// Controls --------------------------------------------------------------------------------------------

void StepPanel::OnPreviousStepPressed() {
  Steps().PreviousStep();
}

void StepPanel::OnNextStepPressed() {
  // Calling the member directly would let the action overwrite the function that is still running,
  // and destroy its captures with it.
  const std::function<void()> action = nextStepAction_;  // which replaces itself
  if (action) action();
}

void StepPanel::ToggleSelectionMode(bool isOn) {
  GuidesGrabBehaviour::Instance->SetSelectModeActive(isOn);
  // WriteCurrentStep calls this too, without a press of the toggle, so the toggle has to be set to
  // match.
  selectionModeToggle_->SetOnQuietly(isOn);
}

void StepPanel::ToggleMiscMenu(bool isOn) {
  miscMenu_->SetActive(isOn);
  miscMenuToggle_->SetOnQuietly(isOn);
}

void StepPanel::OnToggleModePressed() {
  // Any mode but Author leads to Author. The toggle is hidden from operators, so in practice this
  // swaps between authoring and its test.
  Session().SetCurrentMode(Session().IsAuthorMode() ? Mode::AuthorTest : Mode::Author, false);
}

void StepPanel::OnCameraButtonPressed() {
  CameraSystem::Instance->ShowCameraSystem();
}

void StepPanel::OnGenerateTetherButtonPressed() {
  TetherSphere::Instance->GenerateTether();
}

void StepPanel::OnResetTetherButtonPressed() {
  TetherSphere::Instance->ResetTether();
}

void StepPanel::OnAutoPlaybackButtonPressed() {
  AutoPlaybackManager::Instance->SetAutoPlaybackPanelActiveState(true);
}

void StepPanel::OnCommentsButtonPressed() {
  GuidesUI::CommentsPanel()->ShowPanel();
}

void StepPanel::OnLabelsButtonPressed() {
  GuidesUI::LabelsPanel()->ShowPanel();
}

void StepPanel::OnSettingsButtonPressed() {
  GuidesUI::SettingsPanel()->ShowPanel();
}

void StepPanel::OnQuitButtonPressed() {
  GuidesUI::QuitPanel()->ShowPanel();
}

// Editing ---------------------------------------------------------------------------------------------

// A keyboard left open would write this step's text into the next one.
void StepPanel::EndEditing() {
  for (InputField* field : {taskInputField_, stepInputField_}) {
    field->Owner().Get<InputFieldSelectBehaviour>()->HideKeyboard();
    if (field->IsEditing()) field->EndEdit();
  }
  // Cleared last, so that text whose edit ends in the loop can still be stored under its step. A
  // change that arrives later finds no step and is ignored.
  editedStep_ = {};
}

void StepPanel::SetStepAsCritical(bool isCritical) {
  GuideData().SetStepCritical(Steps().CurrentStep(), isCritical);
  stepIsCriticalToggleOutlineObject_->SetActive(isCritical);
}

void StepPanel::AlignText(std::string alignment) {
  GuideData().SetStepAlignment(Steps().CurrentStep(), alignment);
  // Read back from the guide, because ShowAlignment takes a StepAlignment and the button delivers
  // a string.
  ShowAlignment(GuideData().GetStepAlignment(Steps().CurrentStep()));
}

// Stores under editedStep_ and not under the tracker's current step, which may already have moved
// on. Both texts are written whichever field changed; the hidden labels and the outline rows are
// then brought up to date, since they show the same texts.
void StepPanel::UpdateTaskAndStepDescriptions() {
  if (editedStep_ == Guid()) return;
  const std::string& task = taskInputField_->Text();
  const std::string& step = stepInputField_->Text();
  GuideData().SetTaskDescription(editedStep_, task);
  GuideData().SetStepDescription(editedStep_, step);
  taskDescription_->SetText(task);
  stepString_->SetText(step);
  GuidesUI::OutlinePanel()->UpdateTasks();
}

}  // namespace brindlow
