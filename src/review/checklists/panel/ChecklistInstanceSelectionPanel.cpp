/*
 * Lists saved checklists, one row for each instance in the order given. There is no message for an
 * empty list here, and a press is reported by the row, not by this panel.
 */
#include "review/checklists/panel/ChecklistInstanceSelectionPanel.h"

#include "engine/data/Fields.h"

using namespace engine;

namespace brindlow {

COMPONENT(ChecklistInstanceSelectionPanel, FIELD(rowParent_).Required(), FIELD(rowTemplate_).Required())

void ChecklistInstanceSelectionPanel::DisplayChecklistInstances(
    const std::vector<ChecklistInstanceIdentifier>& instances) {
  instantiatedRows_.Show(*rowTemplate_, *rowParent_, instances.size(),
                         [&](ChecklistInstanceRow& row, size_t i) { row.SetLinkedDefinition(instances[i]); });
}

}  // namespace brindlow
