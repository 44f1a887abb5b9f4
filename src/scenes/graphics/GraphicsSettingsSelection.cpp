/*
 * Connects a selection definition to the stepping widget and to the helper that words the option's
 * values.
 */
#include "scenes/graphics/GraphicsSettingsSelection.h"

#include "engine/data/Fields.h"

using namespace engine;

namespace brindlow {

COMPONENT(GraphicsSettingsSelection, BASE(GraphicsSettingsControl), FIELD(selectionUIController_).Required())

void GraphicsSettingsSelection::SetUI(const Definition& definition, GraphicsSettingsPresetHelper& helper) {
  GraphicsSettingsControl::SetUI(definition, helper);
  // The reference cast throws std::bad_cast if the definition is of another kind.
  const auto& selection = dynamic_cast<const GraphicsSettingsInterfaceControlSelection&>(definition);
  selectionUIController_->SetUI(selection.SelectionValues);
  // Registering the same list makes GetValueText use the words that the widget shows.
  helper.AddDisplayedSettingsValues(ControlOptionType(), selection.SelectionValues);
  selectionUIController_->OnValueChanged.Add(this, &GraphicsSettingsSelection::OnSelectionValueChanged);
}

}  // namespace brindlow
