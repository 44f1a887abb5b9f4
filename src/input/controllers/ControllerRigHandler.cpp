/*
 * Hands the model's rig to its tooltips at start, and registers the fields of both rig components.
 */
#include "input/controllers/ControllerRigHandler.h"

#include "engine/data/Fields.h"
#include "input/controllers/ControllerTransformRig.h"
#include "input/hints/ControllerTooltipHandler.h"

namespace brindlow {

// None of these points is Required, so a model may lack some; KelvaneControllerHandler then
// substitutes the controller's object for the tool and canvas anchors.
COMPONENT(ControllerTransformRig, FIELD(triggerPosition_), FIELD(gripPosition_), FIELD(directionalInputPosition_),
          FIELD(menuButtonPosition_), FIELD(additionalButtonPosition_), FIELD(toolsAnchorPosition_),
          FIELD(controllerCanvasAnchorPosition_))
COMPONENT(ControllerRigHandler, FIELD(controllerTooltipHandler_), FIELD(controllerTransformRig_).Required())

void ControllerRigHandler::OnStart() {
  if (controllerTooltipHandler_) controllerTooltipHandler_->Initialise(controllerTransformRig_);
}

}  // namespace brindlow
