/*
 * Lends a layout's controls to the application's menu and takes them back when the layout closes.
 * Initialise finds the menu, moves rows, cells and dialogs into it and joins the tools into one
 * toggle group. From then on the menu's mode decides whether the cells and the panel container
 * show, while the layout's calls are passed on to the rows and panels. What was moved no longer
 * goes away with the layout's own scene, so OnDestroy must remove each piece and restore the
 * earlier progress indicator.
 */
#include "layout/editing/menu/InteractionMenuLayoutManager.h"

#include "browser/SelectModelViewModel.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "inspection/measuring/MenuRowMeasure.h"
#include "inspection/metadata/MetaDataPanelViewModel.h"
#include "inspection/structure/ModelListingOverlay.h"
#include "layout/editing/menu/ICommentsToggles.h"
#include "layout/editing/menu/MenuRowLayoutArrange.h"
#include "layout/editing/menu/MenuRowLayoutManage.h"
#include "layout/editing/menu/MenuRowLayoutManipulate.h"
#include "layout/editing/panels/LayoutSaveCustomNamePanel.h"
#include "layoutmodel/LayoutState.h"
#include "manipulation/materials/SwapMaterialsViewModel.h"
#include "shell/ApplicationManager.h"
#include "shell/SessionState.h"
#include "ui/menu/IMiscellaneousRow.h"
#include "ui/menu/InteractionMenuManager.h"
#include "ui/menu/InteractionMenuToggle.h"
#include "ui/messages/ErrorPanelViewModel.h"
#include "ui/messages/MessagePanelViewModel.h"
#include "ui/messages/ProgressPanelViewModel.h"
#include "ui/messages/QuestionDialogViewModel.h"
#include "ui/space/CameraViewFollowerBehaviour.h"

namespace brindlow {

using engine::SceneObject;

COMPONENT(InteractionMenuLayoutManager, FIELD(manipulateMenuRow_).Required(), FIELD(arrangeMenuRow_).Required(),
          FIELD(manageMenuRow_).Required(), FIELD(miscRowSelectablesParent_).Required(),
          FIELD(leaveLayoutButton_).Required(), FIELD(layoutPanelContainer_).Required(), FIELD(dialogs_).Required(),
          FIELD(activeActionKey_).Required(), FIELD(activeActionToggles_), FIELD(componentSelectVM_).Required(),
          FIELD(progressPanelVM_).Required(), FIELD(cintooProgressPanelVM_), FIELD(errorPanelVM_).Required(),
          FIELD(messagePanelVM_).Required(), FIELD(questionDialogVM_).Required(),
          FIELD(saveCustomNamePanel_).Required(), METHOD(OnLeaveSessionButtonPressed))

namespace {

ApplicationManager& Hub() {
  return ApplicationManager::Instance();
}

// Needs a living IMiscellaneousRow::Instance; OnDestroy tests for one first, as the row may be
// gone by then.
InteractionMenuRow& MiscellaneousRow() {
  return IMiscellaneousRow::Instance->Row();
}

}  // namespace

// Adding to the menu ----------------------------------------------------------------------------------

void InteractionMenuLayoutManager::Initialise() {
  // OnWake calls this too, so an earlier call from elsewhere must not lead to rows and event
  // handlers being added twice.
  if (menu_) return;
  Instance = this;
  menu_ = InteractionMenuManager::Instance;
  menu_->MenuModeChanged.Add(this, &InteractionMenuLayoutManager::OnMenuModeChanged);
  ModelListingOverlay::ManipulationBoxRequested.Add(
      this, &InteractionMenuLayoutManager::SetComponentManipulationModeToggleActive);
  PlugInCells();
  PlugInRows();
  PlugInDialogs();
  LinkActiveActions();
  // Must be read before the next line replaces it, or OnDestroy would restore the layout's own
  // panel, which goes away with the layout.
  previousProgressPanelVM_ = Hub().ProgressIndicator();
  SetShowsLoadProgress(true);
}

void InteractionMenuLayoutManager::PlugInRows() {
  menu_->AddMenuRowAtPosition(manipulateMenuRow_, 0);
  // The measuring row belongs to the application and may be missing. It is placed at 1 before the
  // arrange row takes 1, so the arrange row ends up between the manipulate and measuring rows.
  if (MenuRowMeasure::Instance) menu_->AddMenuRowAtPosition(MenuRowMeasure::Instance, 1);
  menu_->AddMenuRowAtPosition(arrangeMenuRow_, 1);
  // The index is read only now, after the rows above were added, since they shift the
  // miscellaneous row. If that row is now at 3, the manage row goes to 3, just ahead of it.
  menu_->AddMenuRowAtPosition(manageMenuRow_, MiscellaneousRow().Owner().SiblingIndex());
  menu_->AddSceneObjectAtBottom(layoutPanelContainer_);
  lentObjects_.push_back(layoutPanelContainer_);
}

void InteractionMenuLayoutManager::PlugInCells() {
  for (auto* cell : miscRowSelectablesParent_->GetAllBelow<InteractionMenuSelectable>(engine::Reach::InactiveToo)) {
    // A cell that is switched off stays where it is. As it is not listed in miscSelectables_,
    // later mode changes won't switch it on.
    if (!cell->Owner().IsActive()) continue;
    MiscellaneousRow().AddSelectableRelativeToRight(cell, 0);
    miscSelectables_.emplace_back(cell);
  }
}

void InteractionMenuLayoutManager::PlugInDialogs() {
  menu_->LinkNewOverlayPanel(&saveCustomNamePanel_->Owner());
  lentObjects_.emplace_back(&saveCustomNamePanel_->Owner());

  // The other dialogs must also show while the menu is hidden, in front of the user.
  SceneObject* place = menu_->QuestionDlg()->Owner().Parent();
  // Keeps the local pose, so the dialogs take the same place relative to their new parent as they
  // had to the old one.
  dialogs_->SetParent(place, engine::KeepPose::Local);
  lentObjects_.push_back(dialogs_);
  auto* follower = place->Get<CameraViewFollowerBehaviour>();
  // Each time one of these dialogs opens, the shared parent is placed in front of the user again,
  // even if they have turned away since the last one.
  for (engine::Event<>* shown : {&progressPanelVM_->PanelShowCallback, &errorPanelVM_->PanelShowCallback,
                                 &messagePanelVM_->PanelShowCallback, &questionDialogVM_->PanelShowCallback})
    shown->Add(follower, &CameraViewFollowerBehaviour::SetInitialPosition);
}

void InteractionMenuLayoutManager::LinkActiveActions() {
  // Creates the group before the other features join it by the same key. Those without an Instance
  // are skipped and simply take no part.
  menu_->AddToInteractionToggleGroup(activeActionKey_, activeActionToggles_);
  IMiscellaneousRow::Instance->EstablishActionGroupLinking(activeActionKey_);
  if (SwapMaterialsViewModel::Instance) SwapMaterialsViewModel::Instance->EstablishActionGroupLinking(activeActionKey_);
  if (MenuRowMeasure::Instance) MenuRowMeasure::Instance->EstablishActionGroupLinking(activeActionKey_);
  if (MetaDataPanelViewModel::Instance) MetaDataPanelViewModel::Instance->EstablishActionGroupLinking(activeActionKey_);
  if (ICommentsToggles::Instance) ICommentsToggles::Instance->EstablishActionGroupLinking(activeActionKey_);
}

void InteractionMenuLayoutManager::OnDestroy() {
  // When the application closes, the menu may be destroyed first, and its rows and cells with it;
  // the lent objects and the indicator are still dealt with below.
  if (menu_) {
    menu_->MenuModeChanged.RemoveAll(this);
    if (manipulateMenuRow_) manipulateMenuRow_->RemoveRow(true);
    if (arrangeMenuRow_) arrangeMenuRow_->RemoveRow(true);
    if (manageMenuRow_) manageMenuRow_->RemoveRow(true);
    for (InteractionMenuSelectable* cell : miscSelectables_)
      if (cell && IMiscellaneousRow::Instance) MiscellaneousRow().RemoveSelectable(cell);
    // This row outlives the layout, so it is unlinked and put back, not removed. It leaves the
    // group before the group itself is removed.
    if (MenuRowMeasure* row = MenuRowMeasure::Instance) {
      row->DisbandActionGroupLinking(activeActionKey_);
      row->RestoreDefaultPosition();
    }
    if (menu_->HasInteractionToggleGroup(activeActionKey_)) menu_->RemoveInteractionToggleGroup(activeActionKey_);
  }
  for (SceneObject* object : lentObjects_)
    if (object) Owner().World().Destroy(object);
  Hub().SetProgressIndicator(previousProgressPanelVM_);
  Instance = nullptr;
}

void InteractionMenuLayoutManager::OnMenuModeChanged(InteractionMenuMode mode) {
  // Only someone who edits alone or hosts a session gets the layout's cells and panels; in other
  // modes, such as that of a guest, they are hidden.
  const bool isEditing =
      mode == InteractionMenuMode::SingleUserLayouts || mode == InteractionMenuMode::MultiUserHostLayouts;
  SetAllMiscSelectablesActiveState(isEditing);
  layoutPanelContainer_->SetActive(isEditing);
  if (isEditing) {
    // Applies the stored choice again, so an indicator that was set in the meantime doesn't stay
    // in place while editing.
    SetShowsLoadProgress(showsLoadProgress_);
    if (componentSelectVM_ && componentSelectVM_->HasWoken()) componentSelectVM_->SetListingManagerState();
  }
  // Runs in any mode, and the label is not changed back here once authoring ends.
  if (LayoutState::Instance().IsAuthoring)
    leaveLayoutButton_->SetTextElements("Authoring - Leave Authoring", "Exit Current Authoring Session",
                                        "Leave Authoring");
}

// Called by the layout ----------------------------------------------------------------------------------

void InteractionMenuLayoutManager::ShowError(const std::string& title, const std::string& message) {
  errorPanelVM_->ShowError(title, message);
}

void InteractionMenuLayoutManager::SetShowsLoadProgress(bool isShown) {
  showsLoadProgress_ = isShown;
  // Turning it off leaves the application with no indicator at all. The previous one returns only
  // in OnDestroy.
  Hub().SetProgressIndicator(isShown ? progressPanelVM_.Get() : nullptr);
}

void InteractionMenuLayoutManager::SetIncrementToggle(bool isOn) {
  manipulateMenuRow_->SetIncrementalMoveToggleState(isOn);
}

void InteractionMenuLayoutManager::SetGrabModeToggle(bool isOn) {
  manipulateMenuRow_->SetGrabModeToggleState(isOn);
}

void InteractionMenuLayoutManager::SetMeasureUnitsToggle(bool isOn) {
  // Without a measuring row the request is dropped and not remembered.
  if (MenuRowMeasure::Instance) MenuRowMeasure::Instance->SetMeasureUnitsToggleState(isOn);
}

void InteractionMenuLayoutManager::SetComponentManipulationModeToggleActive() {
  manipulateMenuRow_->SetComponentManipulationModeToggleActive();
}

void InteractionMenuLayoutManager::SetRootManipulationModeToggleActive() {
  manipulateMenuRow_->SetRootManipulationModeToggleActive();
}

void InteractionMenuLayoutManager::SetAllMiscSelectablesActiveState(bool isActive) {
  for (InteractionMenuSelectable* cell : miscSelectables_)
    if (cell) cell->SetSelectableActiveState(isActive);
}

void InteractionMenuLayoutManager::OnLeaveSessionButtonPressed() {
  // With no check registered, nothing needs an answer and the session ends at once.
  if (!Hub().HasChooseModelCheck()) return LeaveSession();
  // The answer may come after the layout has closed, so the callback holds a Ref and does nothing
  // if the manager is gone.
  Hub().ChooseModelCheck([manager = engine::Ref(this)] {
    if (manager) manager->LeaveSession();
  });
}

void InteractionMenuLayoutManager::LeaveSession() {
  // A presenter keeps the current file; for anyone else it is cleared before the selection opens.
  if (!SessionState::Instance().IsPresenter()) Hub().SetCurrentBaseCADFile(nullptr);
  Hub().ShowModelSelection();
}

}  // namespace brindlow
