/*
 * Names the metadata fields and derives the vector, which isn't registered, from the dimensions
 * text.
 */
#include "scenes/worldscenes/WorldSceneMetaData.h"

#include "engine/data/Fields.h"
#include "shell/StringExtensions.h"

namespace brindlow {

FIELDS(WorldSceneMetaData, FIELD(DisplayName), FIELD(Size), FIELD(Dimensions))

void WorldSceneMetaData::Initialise() {
  DimensionsVector = StringExtensions::ToVector3(Dimensions);
}

}  // namespace brindlow
