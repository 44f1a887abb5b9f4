/*
 * Shows the manager's waypoints as rows and puts the edit view in their place while one is being
 * edited. Presses go to WaypointsManager, and a changed list comes in through
 * EnsureCorrectWaypointIdentifierRows, which matches the rows to it. Nearly everything relies on
 * manager_, so Initialise runs from OnStart and also from the calls that may come earlier. state_,
 * hasUnsavedChanges_ and the manager's CanEdit together decide whether save and reset are shown
 * and can be pressed. A short message blocks the panel until its routine ends or the panel closes.
 */
#include "scenes/waypoints/WaypointsPanel.h"

#include "engine/data/Fields.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ScrollBar.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "scenes/minimap/MinimapManager.h"
#include "scenes/minimap/MinimapPanel.h"
#include "scenes/waypoints/WaypointEditPanel.h"
#include "scenes/waypoints/WaypointsManager.h"
#include "ui/feedback/ButtonBehaviour.h"
#include "ui/menu/InteractionMenuManager.h"
#include "ui/messages/ErrorPanelViewModel.h"
#include "ui/messages/ProgressPanelViewModel.h"
#include "ui/messages/QuestionDialogViewModel.h"
#include "ui/panels/PanelPlacement.h"

using namespace engine;

namespace brindlow {

COMPONENT(WaypointsPanel, BASE(BasePanelBehaviour), FIELD(selectionView_).Required(), FIELD(rowParent_).Required(),
          FIELD(emptyListNotice_).Required(), FIELD(addButtons_).Required(), FIELD(visibilityButton_).Required(),
          FIELD(verticalScrollBar_).Required(), FIELD(rowTemplate_).Required(), FIELD(visibilityLabel_).Required(),
          FIELD(visibilityImage_).Required(), FIELD(hideIcon_), FIELD(showIcon_), FIELD(editPanel_).Required(),
          FIELD(saveButton_).Required(), FIELD(resetButton_).Required(), FIELD(progressPanel_).Required(),
          FIELD(errorPanel_).Required(), FIELD(mainCanvasGroup_).Required(), FIELD(blockingPanel_).Required(),
          FIELD(messageText_).Required(), FIELD(savedMessageDisplayTime_), METHOD(OnSaveButtonPressed),
          METHOD(OnResetButtonPressed), METHOD(OnVisibilityButtonPressed), METHOD(OnAddViewpointButtonPressed),
          METHOD(OnAddStandingPointButtonPressed))

static constexpr float kBlockedAlpha = 0.3f;

void WaypointsPanel::Initialise() {
  // manager_ doubles as the mark that this has run. Without an instance yet, nothing is set up and
  // a later call tries again.
  if (manager_ || !WaypointsManager::Instance) return;
  manager_ = WaypointsManager::Instance;
  InitialisePanel();
  SetSummonPanelAction([this] { FindPlace(); });
  manager_->CanEditStatusChange.Add(this, &WaypointsPanel::OnCanEditStatusChange);
  editPanel_->LinkWaypointsPanel(this);
  // The event tells of changes alone, so the present state is applied once by hand. manager_ has
  // to be set by now, or UpdateManagementButtons would hide save and reset.
  OnCanEditStatusChange(manager_->CanEdit());
  UpdateVisibilityButton();
}

void WaypointsPanel::FindPlace() {
  StepAsideForMenu(*this);
  const MinimapPanel* map = MinimapManager::Instance ? MinimapManager::Instance->MinimapPanel() : nullptr;
  if (map) StepAsideFor(*this, *map);
}

void WaypointsPanel::OnStart() {
  Initialise();
}

void WaypointsPanel::OnEnable() {
  SetBlockingUIState(false);
}

void WaypointsPanel::OnDisable() {
  // Lifts the block of a message that is still up when the panel closes. The check covers a
  // blocking panel that no longer exists.
  if (blockingPanel_) SetBlockingUIState(false);
}

// The list --------------------------------------------------------------------------------------------

void WaypointsPanel::EnsureCorrectWaypointIdentifierRows(const WaypointList& waypoints) {
  // The list may arrive before OnStart. There must be a WaypointsManager instance by now, as
  // manager_ is used further down.
  Initialise();
  rows_.Show(*rowTemplate_, *rowParent_, waypoints.size(),
             [&](WaypointIdentifierRow& row, size_t i) { row.SetLinkedDefinition(waypoints[i]); });
  visibilityButton_->SetActive(!waypoints.empty());
  emptyListNotice_->SetActive(waypoints.empty());
  const bool hasFailed = manager_->WaypointsAvailability() == WaypointsAvailabilityState::ExperienceError;
  emptyListNotice_->Get<UiText>()->SetText(hasFailed ? "The waypoints could not be loaded."
                                                     : "This model has no waypoints yet.");
  // The order matters: what is moved last ends up last among its siblings, so the add buttons come
  // after the notice.
  emptyListNotice_->SetAsLastSibling();
  addButtons_->SetAsLastSibling();
  addButtons_->SetActive(manager_->CanEdit());
}

// A change in either direction goes back to the list, so a presenter who loses the role isn't left
// in the edit view. Pending edits are not applied here.
void WaypointsPanel::OnCanEditStatusChange(bool canEdit) {
  for (WaypointIdentifierRow* row : rows_) row->SetAuthoringModeState(canEdit);
  addButtons_->SetActive(canEdit);
  SetInterfaceState(InterfaceState::Selection);
}

void WaypointsPanel::Add(WaypointType type) {
  manager_->AddNewWaypoint(type);
  StartRoutine(ScrollToBottom());
}

Routine WaypointsPanel::ScrollToBottom() {
  co_await EndOfFrame();
  co_await EndOfFrame();  // the new row is laid out by now
  // The bar's value is 0 at the bottom.
  verticalScrollBar_->SetValue(0);
}

void WaypointsPanel::OnVisibilityButtonPressed() {
  manager_->SetWaypointsVisibility(!manager_->WaypointsVisible());
  UpdateVisibilityButton();
}

void WaypointsPanel::UpdateVisibilityButton() {
  const bool isVisible = manager_->WaypointsVisible();
  // Label and icon name what the next press does, not the present state: visible waypoints get the
  // offer to hide them.
  visibilityLabel_->SetText(isVisible ? "Hide Waypoints" : "Display Waypoints");
  visibilityImage_->SetSprite(isVisible ? hideIcon_ : showIcon_);
}

// The edit view ---------------------------------------------------------------------------------------

void WaypointsPanel::SetInterfaceState(InterfaceState state) {
  // Set first, because UpdateManagementButtons reads it below. Of the two views, one is switched
  // on and the other off.
  state_ = state;
  selectionView_->SetActive(state == InterfaceState::Selection);
  editPanel_->SetActiveState(state == InterfaceState::Edit);
  UpdateManagementButtons();
}

void WaypointsPanel::EditWaypoint(std::shared_ptr<Waypoint> waypoint) {
  Initialise();
  SetInterfaceState(InterfaceState::Edit);
  editPanel_->EditWaypoint(std::move(waypoint));
}

void WaypointsPanel::ApplyWaypointEdit() {
  // Takes the same way as a press on the apply button, and leaves an unchanged waypoint alone.
  if (editPanel_->HasChanges()) editPanel_->OnApplyButtonPressed();
}

void WaypointsPanel::DeleteWaypoint(std::shared_ptr<Waypoint> waypoint) {
  if (state_ == InterfaceState::Edit) ExitWaypointEdit();  // first, while the marker still shows this waypoint
  manager_->DeleteWaypoint(std::move(waypoint));
}

// Saving and resetting --------------------------------------------------------------------------------

bool WaypointsPanel::HasUnsavedChanges() const {
  return hasUnsavedChanges_ || editPanel_->HasChanges();
}

void WaypointsPanel::SetHasUnsavedChanges(bool hasChanges) {
  hasUnsavedChanges_ = hasChanges;
  UpdateManagementButtons();
}

void WaypointsPanel::UpdateManagementButtons() {
  // manager_ may still be none here, since SetHasUnsavedChanges can be called before Initialise;
  // the buttons then stay hidden.
  const bool isManaging = state_ == InterfaceState::Selection && manager_ && manager_->CanEdit();
  saveButton_->Owner().SetActive(isManaging);
  // The list's own flag is enough, as both buttons are hidden while the edit view is open.
  saveButton_->SetInteractable(hasUnsavedChanges_);
  resetButton_->Owner().SetActive(isManaging);
  resetButton_->SetInteractable(hasUnsavedChanges_);
}

void WaypointsPanel::OnSaveButtonPressed() {
  // The save may end after the panel has gone, so the callback holds a Ref and checks it before
  // showing the message.
  manager_->SaveWaypointsExperience([panel = Ref(this)] {
    if (panel) panel->ShowMessage("Waypoints Saved");
  });
}

void WaypointsPanel::OnResetButtonPressed() {
  InteractionMenuManager::Instance->QuestionDlg()->Show(
      "Are you sure that you want to drop all changes to the waypoints since the last save? This can't be undone.",
      QuestionDialogViewModel::Buttons::YesNo, [panel = Ref(this)] {
        if (!panel || !panel->manager_->CanEdit()) return;  // the presenter's role may have gone meanwhile
        panel->ExitWaypointEdit();                          // of a waypoint that may go now
        panel->manager_->ResetWaypointsExperience([&] { panel->ShowMessage("Waypoints Reset"); });
      });
}

// Messages --------------------------------------------------------------------------------------------

ProgressPanelViewModel* WaypointsPanel::ProgressVM() const {
  return progressPanel_;
}

ErrorPanelViewModel* WaypointsPanel::ErrorVM() const {
  return errorPanel_;
}

void WaypointsPanel::ShowError(const std::string& title, const std::string& message) {
  // The error has to be seen, so a closed panel is opened for it. ShowMessage does the opposite
  // and drops its text when the panel is hidden.
  if (!IsShowing()) ShowPanel();
  errorPanel_->ShowError(title, message);
}

void WaypointsPanel::ShowMessage(const std::string& text) {
  if (!Owner().IsActiveInHierarchy()) return;
  messageText_->SetText(text);
  SetBlockingUIState(true);
  // An earlier countdown would lift the block too soon. With the default of 1.25 seconds, a second
  // message shown after 1 second would vanish 0.25 seconds later; with a fresh countdown it stays
  // for its full time.
  messageRoutine_.Stop();
  messageRoutine_ = StartRoutine(HideMessageLater());
}

Routine WaypointsPanel::HideMessageLater() {
  co_await Seconds(savedMessageDisplayTime_);
  SetBlockingUIState(false);
}

void WaypointsPanel::SetBlockingUIState(bool isBlocking) {
  // Cover, input and alpha are set outright rather than toggled, so repeated calls with the same
  // value do no harm.
  blockingPanel_->SetActive(isBlocking);
  mainCanvasGroup_->SetInteractable(!isBlocking);
  mainCanvasGroup_->SetAlpha(isBlocking ? kBlockedAlpha : 1);
}

}  // namespace brindlow
