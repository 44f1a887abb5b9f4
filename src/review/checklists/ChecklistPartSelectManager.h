#pragma once

#include "layout/editing/ILayoutTool.h"
#include "model/outline/ScopedOutline.h"
#include "review/checklists/ChecklistsManager.h"

namespace brindlow {

// Outlines the components that are linked to the step shown, in the colour of its status. As a tool of the layout it
// links and unlinks the component on which the trigger is pulled.
class ChecklistPartSelectManager : public engine::Component, public ILayoutTool {
  RECORD(ChecklistPartSelectManager);

 public:
  void EnterMode() override { SetPartSelectModeActive(true); }
  void LeaveMode() override { SetPartSelectModeActive(false); }
  void SetPartSelectModeActive(bool isOn);
  static engine::Color GetHighlightColourFromStatus(StepStatus status);

 protected:
  void OnStart() override;
  void OnDestroy() override { currentActiveHighlights_.clear(); }

 private:
  void SelectPart();
  void OnCurrentStepChanged(Checklist::Step step);
  void OnStepEdited(Checklist::Step step);
  void OnLayoutsModelRemoved(int instanceId);
  void UpdateHighlights();

  Checklist::Step currentStep_;  // none unless the step page is shown
  std::vector<ScopedOutline> currentActiveHighlights_;
};

}  // namespace brindlow
