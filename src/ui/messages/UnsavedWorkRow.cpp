/*
 * Writes an item's name and details into a row, and switches the details' object off when they are
 * empty and on again when they are not.
 */
#include "ui/messages/UnsavedWorkRow.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/ui/UiText.h"

namespace brindlow {

COMPONENT(UnsavedWorkRow, FIELD(nameText_).Required(), FIELD(detailsText_).Required())

void UnsavedWorkRow::SetItem(const UnsavedItem& item) {
  nameText_->SetText(item.name);
  detailsText_->SetText(item.details);
  detailsText_->Owner().SetActive(!item.details.empty());
}

}  // namespace brindlow
