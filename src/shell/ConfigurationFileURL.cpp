/*
 * Lists the record's two text fields for the engine's data layer, both as attributes.
 */
#include "shell/ConfigurationFileURL.h"

#include "engine/data/Fields.h"

namespace brindlow {

FIELDS(ConfigurationFileURL, FIELD(Name).Attr(), FIELD(Description).Attr())

}  // namespace brindlow
