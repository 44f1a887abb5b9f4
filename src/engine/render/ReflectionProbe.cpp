#include "engine/render/ReflectionProbe.h"

#include "engine/data/Fields.h"

namespace engine {

COMPONENT(ReflectionProbe, FIELD(resolution_), FIELD(intensity_), FIELD(layerMask_))

}  // namespace engine
