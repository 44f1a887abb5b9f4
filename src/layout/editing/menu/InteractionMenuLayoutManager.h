#pragma once

#include <string>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "shell/InteractionMenuMode.h"
#include "shell/IProgressIndicator.h"

namespace brindlow {

class ErrorPanelViewModel;
class InteractionMenuManager;
class InteractionMenuSelectable;
class InteractionMenuToggle;
class LayoutSaveCustomNamePanel;
class MenuRowLayoutArrange;
class MenuRowLayoutManage;
class MenuRowLayoutManipulate;
class MessagePanelViewModel;
class ProgressPanelViewModel;
class QuestionDialogViewModel;
class SelectModelViewModel;

// Adds the layout's rows, cells, panels and dialogs to the interaction menu, and removes them when the layout's scene
// closes.
class InteractionMenuLayoutManager : public engine::Component {
  RECORD(InteractionMenuLayoutManager);

 public:
  static constexpr int kOrder = -100;  // before the layout's panels
  static inline engine::Ref<InteractionMenuLayoutManager> Instance;

  void Initialise();  // only the first call counts

  SelectModelViewModel* ComponentVM() const { return componentSelectVM_; }
  ProgressPanelViewModel* ProgressVM() const { return progressPanelVM_; }
  ErrorPanelViewModel* ErrorVM() const { return errorPanelVM_; }
  MessagePanelViewModel* MessageVM() const { return messagePanelVM_; }
  QuestionDialogViewModel* InteractionMenuQuestionDlg() const { return questionDialogVM_; }
  brindlow::LayoutSaveCustomNamePanel* LayoutSaveCustomNamePanel() const { return saveCustomNamePanel_; }
  // The key of the toggle group that allows only one active tool.
  const std::string& LayoutActiveActionToggleGroupKey() const { return activeActionKey_; }

  void ShowError(const std::string& title, const std::string& message);
  // Whether ProgressVM is the application's progress indicator, on which each model load reports.
  void SetShowsLoadProgress(bool isShown);

  void SetIncrementToggle(bool isOn);
  void SetGrabModeToggle(bool isOn);
  void SetMeasureUnitsToggle(bool isOn);
  void SetComponentManipulationModeToggleActive();
  void SetRootManipulationModeToggleActive();
  void SetAllMiscSelectablesActiveState(bool isActive);

  void OnLeaveSessionButtonPressed();  // asks first
  void LeaveSession();

  // No caller yet.
  ProgressPanelViewModel* CintooProgressVM() const { return cintooProgressPanelVM_; }
  QuestionDialogViewModel* AddPanelQuestionDlg() const { return questionDialogVM_; }
  IProgressIndicator* PreviousProgressIndicator() const { return previousProgressPanelVM_; }

 protected:
  void OnWake() override { Initialise(); }
  void OnDestroy() override;

 private:
  void PlugInRows();
  void PlugInCells();
  void PlugInDialogs();
  void LinkActiveActions();
  void OnMenuModeChanged(InteractionMenuMode mode);

  engine::Ref<MenuRowLayoutManipulate> manipulateMenuRow_;
  engine::Ref<MenuRowLayoutArrange> arrangeMenuRow_;
  engine::Ref<MenuRowLayoutManage> manageMenuRow_;
  engine::Ref<engine::SceneObject> miscRowSelectablesParent_;  // its cells go into the miscellaneous row
  engine::Ref<InteractionMenuSelectable> leaveLayoutButton_;
  engine::Ref<engine::SceneObject> layoutPanelContainer_;  // moved below the rows
  engine::Ref<engine::SceneObject> dialogs_;               // moved to the parent of the application's dialogs
  std::string activeActionKey_;
  std::vector<engine::Ref<InteractionMenuToggle>> activeActionToggles_;
  engine::Ref<SelectModelViewModel> componentSelectVM_;
  engine::Ref<ProgressPanelViewModel> progressPanelVM_, cintooProgressPanelVM_;
  engine::Ref<ErrorPanelViewModel> errorPanelVM_;
  engine::Ref<MessagePanelViewModel> messagePanelVM_;
  engine::Ref<QuestionDialogViewModel> questionDialogVM_;
  engine::Ref<brindlow::LayoutSaveCustomNamePanel> saveCustomNamePanel_;

  engine::Ref<InteractionMenuManager> menu_;  // none before Initialise
  std::vector<engine::Ref<InteractionMenuSelectable>> miscSelectables_;
  std::vector<engine::Ref<engine::SceneObject>> lentObjects_;  // moved to the menu's scene
  engine::Ref<IProgressIndicator> previousProgressPanelVM_;
  bool showsLoadProgress_ = true;
};

}  // namespace brindlow
