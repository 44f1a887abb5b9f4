/*
 * Declares a panel that switches between a list of waypoints and an edit view, tells whether there
 * is unsaved work, and reports progress, errors and short messages. Both add buttons end in Add
 * and differ only in the WaypointType they pass. The panel holds a Ref to its manager, and calls
 * that need it depend on Initialise having found one.
 */
#pragma once

#include "scenes/waypoints/Waypoint.h"
#include "scenes/waypoints/WaypointIdentifierRow.h"
#include "ui/lists/RowList.h"
#include "ui/panels/BasePanelBehaviour.h"

namespace engine {
class CanvasGroup;
class ScrollBar;
class UiImage;
}  // namespace engine

namespace brindlow {

class ButtonBehaviour;
class ErrorPanelViewModel;
class ProgressPanelViewModel;
class WaypointEditPanel;
class WaypointsManager;

// The floating panel with the list of waypoints, and the edit view in its place.
class WaypointsPanel : public BasePanelBehaviour {
  RECORD(WaypointsPanel);

 public:
  enum class InterfaceState { Selection, Edit };

  void Initialise();  // once there is a manager
  // Shows one row per waypoint in the order given, or the notice if there are none. Call it again
  // when the list changes, as the panel keeps no list of its own.
  void EnsureCorrectWaypointIdentifierRows(const WaypointList& waypoints);
  void SetInterfaceState(InterfaceState state);
  void EditWaypoint(std::shared_ptr<Waypoint> waypoint);
  void ApplyWaypointEdit();  // if it has changes
  // Applies nothing itself, so call ApplyWaypointEdit first if the changes are to be kept.
  void ExitWaypointEdit() { SetInterfaceState(InterfaceState::Selection); }
  void DeleteWaypoint(std::shared_ptr<Waypoint> waypoint);

  bool HasUnsavedChanges() const;  // also in the edit view
  // Concerns the list alone, not the edit view.
  void SetHasUnsavedChanges(bool hasChanges);
  void UpdateManagementButtons();

  ProgressPanelViewModel* ProgressVM() const;
  ErrorPanelViewModel* ErrorVM() const;
  void ShowError(const std::string& title, const std::string& message);  // opens the panel for it
  void ShowMessage(const std::string& text);                             // covers the panel for a moment
  void SetBlockingUIState(bool isBlocking);

  // Its buttons.
  void OnSaveButtonPressed();
  void OnResetButtonPressed();
  void OnVisibilityButtonPressed();
  void OnAddViewpointButtonPressed() { Add(WaypointType::ViewPosition); }
  void OnAddStandingPointButtonPressed() { Add(WaypointType::FeetPosition); }

 protected:
  void OnStart() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void FindPlace();
  void Add(WaypointType type);
  void OnCanEditStatusChange(bool canEdit);
  void UpdateVisibilityButton();
  engine::Routine ScrollToBottom();
  engine::Routine HideMessageLater();

  engine::Ref<engine::SceneObject> selectionView_, rowParent_, emptyListNotice_, addButtons_, visibilityButton_;
  engine::Ref<engine::ScrollBar> verticalScrollBar_;
  std::shared_ptr<engine::Template> rowTemplate_;
  engine::Ref<engine::UiText> visibilityLabel_;
  engine::Ref<engine::UiImage> visibilityImage_;
  std::shared_ptr<engine::Sprite> hideIcon_, showIcon_;
  engine::Ref<WaypointEditPanel> editPanel_;
  engine::Ref<ButtonBehaviour> saveButton_, resetButton_;
  engine::Ref<ProgressPanelViewModel> progressPanel_;
  engine::Ref<ErrorPanelViewModel> errorPanel_;
  engine::Ref<engine::CanvasGroup> mainCanvasGroup_;
  engine::Ref<engine::SceneObject> blockingPanel_;
  engine::Ref<engine::UiText> messageText_;
  // In seconds.
  float savedMessageDisplayTime_ = 1.25f;

  // None until Initialise has found an instance.
  engine::Ref<WaypointsManager> manager_;
  RowList<WaypointIdentifierRow> rows_;
  // Kept so that a new message can stop the countdown of the one before.
  engine::RoutineHandle messageRoutine_;
  // Changed in SetInterfaceState alone, which switches the views along with it.
  InterfaceState state_ = InterfaceState::Selection;
  // Of the list only; HasUnsavedChanges adds those of the edit view.
  bool hasUnsavedChanges_ = false;
};

}  // namespace brindlow
