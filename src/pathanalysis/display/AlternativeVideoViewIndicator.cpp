/*
 * Registers the marker's camera and its container as required fields; the accessors are inline.
 */
#include "pathanalysis/display/AlternativeVideoViewIndicator.h"

#include "engine/data/Fields.h"
#include "engine/render/Camera.h"

namespace brindlow {

COMPONENT(AlternativeVideoViewIndicator, FIELD(camera_).Required(), FIELD(cameraContainer_).Required())

}  // namespace brindlow
