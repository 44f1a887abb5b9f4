/*
 * Shows a row for each template identifier it is given, and a message when there are none. A press
 * on a row is handled by the row itself, while the ad-hoc button goes from here to the
 * ChecklistsManager.
 */
#include "review/checklists/panel/ChecklistIdentifierSelectionPanel.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "review/checklists/ChecklistsManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(ChecklistIdentifierSelectionPanel, FIELD(rowParent_).Required(), FIELD(noTemplatesMessageText_).Required(),
          FIELD(rowTemplate_).Required(), METHOD(OnAdhocChecklistButtonPressed))

void ChecklistIdentifierSelectionPanel::DisplayChecklistIdentifiers(
    const std::vector<ChecklistIdentifier>& identifiers) {
  noTemplatesMessageText_->SetActive(identifiers.empty());
  // Each row copies its identifier, so it doesn't depend on the caller's list afterwards.
  instantiatedRows_.Show(*rowTemplate_, *rowParent_, identifiers.size(),
                         [&](ChecklistIdentifierRow& row, size_t i) { row.SetLinkedDefinition(identifiers[i]); });
}

void ChecklistIdentifierSelectionPanel::OnAdhocChecklistButtonPressed() {
  Log::Warning("Adhoc Checklist button pressed");
  ChecklistsManager::Instance->AdhocModeSelected();
}

}  // namespace brindlow
