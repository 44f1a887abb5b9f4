/*
 * Fills a list row from a template's identifier and passes that identifier to the
 * ChecklistsManager when the row is pressed. The row keeps its own copy, so SetLinkedDefinition
 * has to come before a press for the right template to be chosen.
 */
#include "review/checklists/panel/ChecklistIdentifierRow.h"

#include "engine/data/Fields.h"
#include "review/checklists/ChecklistsManager.h"
#include "web/records/PlatformRecords.h"

using namespace engine;

namespace brindlow {

COMPONENT(ChecklistIdentifierRow, FIELD(nameText_).Required(), FIELD(descriptionText_).Required(),
          METHOD(OnRowSelectButtonPressed))

void ChecklistIdentifierRow::SetLinkedDefinition(const ChecklistIdentifier& identifier) {
  // Kept as received; only the texts on display are HTML-decoded.
  linkedIdentifier_ = identifier;
  nameText_->SetText(DecodedHtml(identifier.Name));
  descriptionText_->SetText(DecodedHtml(identifier.Description));
}

void ChecklistIdentifierRow::OnRowSelectButtonPressed() {
  ChecklistsManager::Instance->ChecklistIdentifierSelected(linkedIdentifier_);
}

}  // namespace brindlow
