/*
 * Declares the parts tab. It reads the links from the step that the base class holds, and
 * unlinking goes straight to that step, not to the rows.
 */
#pragma once

#include "engine/ui/Button.h"
#include "review/checklists/panel/ChecklistStepLinkedPartPreviewRow.h"
#include "review/checklists/panel/ChecklistStepPanelPage.h"
#include "ui/lists/RowList.h"

namespace brindlow {

// The tab with the components that are linked to a step.
class ChecklistStepPanelSelectedParts : public ChecklistStepPanelPage {
  RECORD(ChecklistStepPanelSelectedParts);

 public:
  void UpdateInterfaceForStep() override;
  void OnUnlinkAllPartsButtonPressed() { currentStep_->UnlinkAllParts(); }

 private:
  engine::Ref<engine::SceneObject> partsPreviewContainer_, hostInterfaceElements_, noLinkedPartsMessage_;
  engine::Ref<engine::Button> unlinkAllPartsButton_;
  std::shared_ptr<engine::Template> rowTemplate_;
  // Holds the rows that each refresh fills from the step's links.
  RowList<ChecklistStepLinkedPartPreviewRow> instantiatedPreviewRows_;
};

}  // namespace brindlow
