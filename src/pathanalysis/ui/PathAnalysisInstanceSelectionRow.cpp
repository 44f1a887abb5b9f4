/*
 * Presents one recording in the list and turns presses into requests to the selection page. The
 * page sets the row's modes, and each mode change redraws the row without a tick. In compare mode
 * the row flips its tick and reports it; otherwise a press opens the recording, in delete mode
 * too.
 */
#include "pathanalysis/ui/PathAnalysisInstanceSelectionRow.h"

#include "engine/data/Fields.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiText.h"
#include "pathanalysis/PathAnalysisManager.h"
#include "pathanalysis/ui/PathAnalysisDetailsRow.h"
#include "pathanalysis/ui/PathAnalysisInstanceSelection.h"

namespace brindlow {

COMPONENT(PathAnalysisInstanceSelectionRow, FIELD(instanceName_).Required(), FIELD(objectCountText_).Required(),
          FIELD(totalTimeText_).Required(), FIELD(notSavedIndicatorGroup_).Required(),
          FIELD(deleteButtonContainer_).Required(), FIELD(isRowSelectedToggle_).Required(),
          FIELD(rowOutline_).Required(), METHOD(OnRowButtonPressed), METHOD(OnDeleteButtonPressed))

void PathAnalysisInstanceSelectionRow::SetLinkedInstance(std::shared_ptr<PathAnalysisDefinition> definition,
                                                         PathAnalysisInstanceSelection* page) {
  linkedAnalysis_ = std::move(definition);
  selectionPage_ = page;
  Owner().SetName("Recording: " + linkedAnalysis_->Name);
  instanceName_->SetText(linkedAnalysis_->Name);
  objectCountText_->SetText(ObjectCountText(*linkedAnalysis_));
  totalTimeText_->SetText(linkedAnalysis_->GetElapsedTimeString() + "s");
  // Looked up once per linking; later redraws reuse the result.
  linkedDefinitionSavedToLayout_ = PathAnalysisManager::Instance->CheckDefinitionIsSavedToLayout(linkedAnalysis_);
  // Set directly, without a redraw: SetInDeleteMode on the next line draws the row once with both
  // modes known.
  inMultipleSelectMode_ = page->InMultipleSelectMode();
  SetInDeleteMode(page->InDeleteMode());
}

void PathAnalysisInstanceSelectionRow::SetInDeleteMode(bool isOn) {
  inDeleteMode_ = isOn;
  UpdateVisuals();
}

void PathAnalysisInstanceSelectionRow::SetInMultipleSelectMode(bool isOn) {
  inMultipleSelectMode_ = isOn;
  UpdateVisuals();
}

// Clears the tick without telling the page, so the page must empty its selection when it changes
// the compare mode. The mark for unsaved recordings gives way in delete mode.
void PathAnalysisInstanceSelectionRow::UpdateVisuals() {
  deleteButtonContainer_->SetActive(inDeleteMode_);
  isRowSelectedToggle_->Owner().SetActive(inMultipleSelectMode_);
  notSavedIndicatorGroup_->SetActive(!inDeleteMode_ && !linkedDefinitionSavedToLayout_);
  SetTicked(false);
}

void PathAnalysisInstanceSelectionRow::SetTicked(bool isTicked) {
  // Set quietly, so that a tick made by code does not raise the toggle's change event; the outline
  // is updated by hand to match.
  isRowSelectedToggle_->SetOnQuietly(isTicked);
  rowOutline_->SetActive(isTicked);
}

void PathAnalysisInstanceSelectionRow::OnRowButtonPressed() {
  if (!inMultipleSelectMode_) return selectionPage_->DefinitionInstancesSelected({linkedAnalysis_});
  // The tick changes first and is then read back: an unticked row becomes ticked and is added, the
  // next press removes it. Each press therefore makes exactly one change to the page's selection.
  SetTicked(!isRowSelectedToggle_->IsOn());
  if (isRowSelectedToggle_->IsOn())
    selectionPage_->AddSelectedPath(linkedAnalysis_);
  else
    selectionPage_->RemoveSelectedPath(linkedAnalysis_);
}

void PathAnalysisInstanceSelectionRow::OnDeleteButtonPressed() {
  // The page rebuilds its list during this call, so the row may be linked to another recording, or
  // be gone, when it returns; nothing here may use the row afterwards.
  selectionPage_->DefinitionInstanceDeleteRequested(linkedAnalysis_);
}

}  // namespace brindlow
