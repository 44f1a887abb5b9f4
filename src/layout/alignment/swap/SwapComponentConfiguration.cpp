/*
 * Declares which fields of the configuration records are stored, and under which names. These
 * names are the format, so changing one cuts off packages saved before. LoadedAsInstanceID isn't
 * listed, so after reading it has its default of 0.
 */
#include "layout/alignment/swap/SwapComponentConfiguration.h"

#include "engine/data/Fields.h"

namespace brindlow {

FIELDS(SwappedMaterial, FIELD(PartName).Attr(), FIELD(MaterialString).Attr())
FIELDS(SwapMaterialConfiguration, FIELD(SwappedMaterials).Flat("SwappedMaterial"))
FIELDS(SwappedComponentInstance, FIELD(OriginalInstanceID).Attr(), FIELD(OriginalCADFileGuid).Attr(),
       FIELD(AlternativeInstanceID).Attr(), FIELD(AlternativeCADFileGuid).Attr(),
       FIELD(SwappedMaterialConfiguration).Elem("AlternativeModelMaterialConfiguration"))
FIELDS(SwappedComponents, FIELD(SwappedComponentsInstances).Flat("SwappedComponent"))
FIELDS(SwapComponentConfiguration, FIELD(ConfigurationName).Attr(), FIELD(SwappedComponents),
       FIELD(SwappedMaterialConfiguration))

}  // namespace brindlow
