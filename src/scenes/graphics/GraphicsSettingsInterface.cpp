/*
 * Registers the fields of the graphics panel's control definitions. Each kind names the common
 * definition as its base, so the shared fields are listed once; the kind is no field, but follows
 * from the record's type through ControlType.
 */
#include "scenes/graphics/GraphicsSettingsInterface.h"

#include "engine/data/Fields.h"

using namespace engine;

namespace brindlow {

FIELDS(GraphicsSettingsInterfaceControl, FIELD(ControlOptionEnum), FIELD(ControlNameOverride), FIELD(ControlTooltip))
FIELDS(GraphicsSettingsInterfaceControlSelection, BASE(GraphicsSettingsInterfaceControl), FIELD(SelectionValues))
FIELDS(GraphicsSettingsInterfaceControlSlider, BASE(GraphicsSettingsInterfaceControl), FIELD(MinValue),
       FIELD(IncrementSize), FIELD(NumberOfIncrements))
FIELDS(GraphicsSettingsInterfaceControlToggle, BASE(GraphicsSettingsInterfaceControl), FIELD(ToggleValues),
       FIELD(OffSubOptions), FIELD(OnSubOptions))
FIELDS(GraphicsSettingsInterface, FIELD(GraphicsSettingsOptions))

}  // namespace brindlow
