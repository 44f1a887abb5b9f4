/*
 * Binds the text fields of the metadata rows and fills an item row with its name and value.
 */
#include "inspection/metadata/MetaDataRows.h"

#include "engine/data/Fields.h"

namespace brindlow {

// The setters dereference these references unchecked, hence Required.
COMPONENT(CategoryPanelViewModel, FIELD(nameText_).Required(), FIELD(allHiddenMessage_).Required())
COMPONENT(ItemPanelViewModel, BASE(StripedRow), FIELD(nameText_).Required(), FIELD(valueText_).Required())

void ItemPanelViewModel::SetData(const std::string& name, const std::string& value) {
  nameText_->SetText(name);
  valueText_->SetText(value);
}

}  // namespace brindlow
