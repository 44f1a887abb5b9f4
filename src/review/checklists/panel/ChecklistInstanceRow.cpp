/*
 * Shows a saved checklist as a row with its name and the date of its newest comment, and passes
 * the instance to the ChecklistsManager when pressed. The row works on its own copy of the
 * instance, taken in SetLinkedDefinition.
 */
#include "review/checklists/panel/ChecklistInstanceRow.h"

#include "engine/data/Fields.h"
#include "engine/data/Text.h"
#include "review/checklists/ChecklistsManager.h"
#include "web/records/PlatformRecords.h"

using namespace engine;

namespace brindlow {

COMPONENT(ChecklistInstanceRow, FIELD(nameText_).Required(), FIELD(dateInstantiatedText_).Required(),
          METHOD(OnRowSelectButtonPressed))

// Of equal dates the later one in the list; an empty comment when there is none.
static ChecklistComment GetMostRecentChecklistComment(const ChecklistInstanceIdentifier& instance) {
  ChecklistComment latest;
  // The comments needn't be sorted: with dates 5, 3 and 7 in that order, latest ends up with 7.
  for (const ChecklistComment& comment : instance.ChecklistComments)
    if (comment.CreatedDate >= latest.CreatedDate) latest = comment;
  return latest;
}

void ChecklistInstanceRow::SetLinkedDefinition(const ChecklistInstanceIdentifier& instance) {
  linkedInstanceIdentifier_ = instance;
  nameText_->SetText(DecodedHtml(instance.Name));
  // The date is taken from the comments, not from the instance, and is converted to local time
  // before it is formatted.
  dateInstantiatedText_->SetText(
      DateText(GetMostRecentChecklistComment(instance).CreatedDate.ToLocal(), "dd MMM yyyy HH:mm:ss"));
}

void ChecklistInstanceRow::OnRowSelectButtonPressed() {
  ChecklistsManager::Instance->ChecklistInstanceIdentifierSelected(linkedInstanceIdentifier_);
}

}  // namespace brindlow
