/*
 * Fills the list of recordings and runs its two modes, delete and compare. The toggles hold the
 * modes, and the rows are told whenever one changes. Ticks exist twice, in the rows and in
 * currentlySelectedPaths_, so whatever clears one must clear the other. Opening and deleting go
 * through PathAnalysisManager, and a deletion rebuilds the list.
 */
#include "pathanalysis/ui/PathAnalysisInstanceSelection.h"

#include "engine/data/Fields.h"
#include "engine/ui/Toggle.h"
#include "pathanalysis/PathAnalysisManager.h"
#include "pathanalysis/ui/PathAnalysisInstanceSelectionRow.h"
#include "pathanalysis/ui/PathAnalysisPanel.h"
#include "ui/feedback/ButtonBehaviour.h"

namespace brindlow {

COMPONENT(PathAnalysisInstanceSelection, FIELD(rowParent_).Required(), FIELD(rowTemplate_).Required(),
          FIELD(noContentMessage_).Required(), FIELD(deleteModeToggle_).Required(),
          FIELD(multipleSelectModeToggle_).Required(), FIELD(confirmMultipleSelectButton_).Required(),
          METHOD(OnDeleteModeToggleValueChanged), METHOD(OnMultipleSelectToggleValueChanged),
          METHOD(OnConfirmMultipleSelectButtonPressed))

namespace {

constexpr engine::Color kWhite{1, 1, 1, 1}, kRed{1, 0, 0, 1};

void SetTitle(const std::string& title, const engine::Color& colour = kWhite) {
  PathAnalysisPanel& panel = *PathAnalysisManager::Instance->Panel();
  panel.SetPanelTitleText(title);
  panel.SetPanelTitleColor(colour);
}

// A hidden toggle counts as off. A user who stops being host thus loses the delete buttons without
// the toggle being switched.
bool IsShownAndOn(const engine::Toggle& toggle) {
  return toggle.Owner().IsActive() && toggle.IsOn();
}

}  // namespace

void PathAnalysisInstanceSelection::DisplayInstanceSelection(const PathAnalysisDefinitionList& definitions,
                                                             bool isInternalRefresh) {
  // The toggles are settled before the rows are filled, because each row asks the page for its
  // modes. After a deletion that leaves one recording, delete mode goes on; when none is left it
  // ends.
  if (!isInternalRefresh || definitions.empty()) deleteModeToggle_->SetOn(false);
  multipleSelectModeToggle_->SetOn(false);
  noContentMessage_->SetActive(definitions.empty());
  multipleSelectModeToggle_->Owner().SetActive(!definitions.empty());
  instantiatedRows_.Show(
      *rowTemplate_, *rowParent_, definitions.size(),
      [&](PathAnalysisInstanceSelectionRow& row, size_t i) { row.SetLinkedInstance(definitions[i], this); });
  // Runs last, as it needs the number of rows and may show or hide the toggle that decides on
  // delete mode.
  UpdateDeleteModeUI();
}

bool PathAnalysisInstanceSelection::InDeleteMode() const {
  return IsShownAndOn(*deleteModeToggle_);
}

bool PathAnalysisInstanceSelection::InMultipleSelectMode() const {
  return IsShownAndOn(*multipleSelectModeToggle_);
}

void PathAnalysisInstanceSelection::UpdateDeleteModeUI() {
  deleteModeToggle_->Owner().SetActive(PathAnalysisManager::Instance->IsHost() && instantiatedRows_.size() > 0);
  // SetInDeleteMode clears the tick in each row, while currentlySelectedPaths_ would still hold
  // the recordings.
  if (InMultipleSelectMode()) return;  // the rows would lose their ticks
  for (PathAnalysisInstanceSelectionRow* row : instantiatedRows_) row->SetInDeleteMode(InDeleteMode());
}

void PathAnalysisInstanceSelection::OnDeleteModeToggleValueChanged(bool isOn) {
  // Comes before the title is set, since the other mode's handler sets a title too.
  if (isOn) multipleSelectModeToggle_->SetOn(false);
  SetTitle(isOn ? DELETE_INSTANCE_TITLE : SELECT_INSTANCE_TITLE);
  for (PathAnalysisInstanceSelectionRow* row : instantiatedRows_) row->SetInDeleteMode(InDeleteMode());
}

void PathAnalysisInstanceSelection::OnMultipleSelectToggleValueChanged(bool isOn) {
  if (isOn) deleteModeToggle_->SetOn(false);
  // The rows untick themselves when told of the mode below, so the selection starts empty on both
  // sides.
  currentlySelectedPaths_.clear();
  confirmMultipleSelectButton_->Owner().SetActive(isOn);
  for (PathAnalysisInstanceSelectionRow* row : instantiatedRows_) row->SetInMultipleSelectMode(isOn);
  if (isOn)
    UpdateMultipleSelectionValidityUI();
  else
    SetTitle(SELECT_INSTANCE_TITLE);
}

// Ticking beyond the limit is allowed but cannot be confirmed: six ticks give "Compare 6 / 5
// Instances!" in red with the button disabled. Back at five, the title turns white and the button
// works again.
void PathAnalysisInstanceSelection::UpdateMultipleSelectionValidityUI() {
  const size_t count = currentlySelectedPaths_.size();
  const bool areTooMany = count > MAXIMUM_NUMBER_OF_PATHS_TO_SELECT;
  confirmMultipleSelectButton_->SetInteractable(count >= MINIMUM_NUMBER_OF_PATHS_TO_SELECT && !areTooMany);
  if (count == 0) return SetTitle(COMPARE_INSTANCES_TITLE);
  SetTitle(fmt::format("Compare {} / {} Instances{}", count, MAXIMUM_NUMBER_OF_PATHS_TO_SELECT, areTooMany ? "!" : ""),
           areTooMany ? kRed : kWhite);
}

void PathAnalysisInstanceSelection::AddSelectedPath(const Definition& definition) {
  currentlySelectedPaths_.push_back(definition);
  UpdateMultipleSelectionValidityUI();
}

void PathAnalysisInstanceSelection::RemoveSelectedPath(const Definition& definition) {
  // Compares the shared pointers, not the contents, so two recordings with equal data remain
  // distinct.
  std::erase(currentlySelectedPaths_, definition);
  UpdateMultipleSelectionValidityUI();
}

// One ticked recording opens the same overview as a pressed row, and an empty list does nothing.
// The list is taken by value, so clearing the selection meanwhile does not affect it.
void PathAnalysisInstanceSelection::DefinitionInstancesSelected(PathAnalysisDefinitionList definitions) {
  if (definitions.size() == 1)
    PathAnalysisManager::Instance->DisplayPathAnalysisDefinitionOverview(definitions.front(), false);
  else if (!definitions.empty())
    PathAnalysisManager::Instance->DisplayMultiplePathAnalysisDefinitionsOverview(std::move(definitions));
}

// Taken by value because the refresh below refills the rows, including the one whose pointer was
// passed in.
void PathAnalysisInstanceSelection::DefinitionInstanceDeleteRequested(Definition definition) {
  PathAnalysisManager& manager = *PathAnalysisManager::Instance;
  manager.DeletePathAnalysisDefinition(std::move(definition));
  DisplayInstanceSelection(manager.GetInstanceDefinitionsToList(), true);
}

}  // namespace brindlow
