/*
 * Lists the parts that are linked to a step, one row per part, and sets the controls around the
 * list. The whole page is derived anew from the step at each refresh, so it keeps no list of parts
 * of its own.
 */
#include "review/checklists/panel/ChecklistStepPanelSelectedParts.h"

#include "engine/data/Fields.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "review/checklists/ChecklistsManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(ChecklistStepPanelSelectedParts, BASE(ChecklistStepPanelPage), FIELD(partsPreviewContainer_).Required(),
          FIELD(hostInterfaceElements_).Required(), FIELD(noLinkedPartsMessage_).Required(),
          FIELD(unlinkAllPartsButton_).Required(), FIELD(rowTemplate_).Required(),
          METHOD(OnUnlinkAllPartsButtonPressed))

void ChecklistStepPanelSelectedParts::UpdateInterfaceForStep() {
  // Has to come first: the rows below dereference each entry, and the count and the empty message
  // should not include parts that are gone.
  currentStep_->RemoveNullParts();
  const ChecklistStep::Parts& parts = currentStep_->LinkedParts();
  const bool isHost = ChecklistsManager::Instance->IsHost();
  instantiatedPreviewRows_.Show(*rowTemplate_, *partsPreviewContainer_, parts.size(),
                                [&](ChecklistStepLinkedPartPreviewRow& row, size_t i) {
                                  row.SetPart(currentStep_, *parts[i]);
                                  row.SetButtonInteractableState(isHost);
                                });
  hostInterfaceElements_->SetActive(isHost);
  noLinkedPartsMessage_->SetActive(parts.empty());
  // Depends on the parts alone; whether the user may act is settled by the host elements and the
  // row buttons above.
  unlinkAllPartsButton_->SetInteractable(!parts.empty());
}

}  // namespace brindlow
