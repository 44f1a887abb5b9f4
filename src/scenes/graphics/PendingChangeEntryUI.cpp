/*
 * Copies one pending change into a row's three texts. SetUI uses the references unchecked, which
 * is why they are declared as required.
 */
#include "scenes/graphics/PendingChangeEntryUI.h"

#include "engine/data/Fields.h"

using namespace engine;

namespace brindlow {

COMPONENT(PendingChangeEntryUI, FIELD(propertyNameText_).Required(), FIELD(fromText_).Required(),
          FIELD(toText_).Required())

void PendingChangeEntryUI::SetUI(const PendingChangeEntry& entry) {
  propertyNameText_->SetText(entry.PropertyName);
  fromText_->SetText(entry.FromValue);
  toText_->SetText(entry.ToValue);
}

}  // namespace brindlow
