/*
 * Carries two scene colours through XML as texts. Only the texts are listed as fields, so
 * PrepareForXMLSerialization must run before writing and InitialiseAfterDeserialization after
 * reading, or the colours and texts disagree.
 */
#include "web/records/SceneColoursDefinition.h"

#include "engine/data/Fields.h"
#include "shell/ColorExtensions.h"
#include "shell/StringExtensions.h"

namespace brindlow {

FIELDS(SceneColoursDefinition, FIELD(Base), FIELD(Grid), FIELD(IsCustom))

void SceneColoursDefinition::PrepareForXMLSerialization() {
  Base = ColorExtensions::ToRGBAString(BaseColor);
  Grid = ColorExtensions::ToRGBAString(GridColor);
}

void SceneColoursDefinition::InitialiseAfterDeserialization() {
  BaseColor = StringExtensions::ToColor(Base);
  GridColor = StringExtensions::ToColor(Grid);
}

}  // namespace brindlow
