/*
 * Registers a skybox's name, material and thumbnail as the fields of its data record.
 */
#include "scenes/worldscenes/SceneSkyboxDefinition.h"

#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "engine/ui/Sprite.h"

namespace brindlow {

FIELDS(SceneSkyboxDefinition, FIELD(Name), FIELD(SkyboxMaterial), FIELD(Thumbnail))

}  // namespace brindlow
