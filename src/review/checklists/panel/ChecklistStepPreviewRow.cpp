/*
 * Fills one row with a step's summary and status, and on a press asks the manager to show that
 * step's details. The row keeps the step that it was last given, so SetStep must come before a
 * press.
 */
#include "review/checklists/panel/ChecklistStepPreviewRow.h"

#include "engine/data/Fields.h"
#include "review/checklists/ChecklistsManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(ChecklistStepPreviewRow, FIELD(button_).Required(), FIELD(summaryText_).Required(),
          FIELD(statusColorImage_).Required(), FIELD(statusIconImage_).Required(), METHOD(ChecklistStepRowSelected))

void ChecklistStepPreviewRow::SetStep(Checklist::Step step) {
  checklistStep_ = std::move(step);
  summaryText_->SetText(checklistStep_->Summary);
  // The manager supplies colour and icon for the status.
  ChecklistsManager::Instance->GetStepIndicatorSettings(checklistStep_->StepStatus)
      .ShowOn(*statusColorImage_, *statusIconImage_);
}

void ChecklistStepPreviewRow::ChecklistStepRowSelected() {
  ChecklistsManager::Instance->DisplayChecklistStepDetails(checklistStep_);
}

}  // namespace brindlow
