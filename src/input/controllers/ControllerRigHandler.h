/*
 * ControllerDisplayHandler looks for this component on a new model and passes its rig to
 * KelvaneControllerHandler.
 */
#pragma once

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"

namespace brindlow {

class ControllerTooltipHandler;
class ControllerTransformRig;

// On each controller's model: connects its tooltips with its attachment points.
class ControllerRigHandler : public engine::Component {
  RECORD(ControllerRigHandler);

 public:
  // The type needs its namespace here, because inside the class the plain name means this method.
  brindlow::ControllerTooltipHandler* ControllerTooltipHandler() const { return controllerTooltipHandler_; }
  brindlow::ControllerTransformRig* ControllerTransformRig() const { return controllerTransformRig_; }

 protected:
  void OnStart() override;

 private:
  engine::Ref<brindlow::ControllerTooltipHandler> controllerTooltipHandler_;
  // Required, unlike the tooltips, which OnStart skips when there are none.
  engine::Ref<brindlow::ControllerTransformRig> controllerTransformRig_;
};

}  // namespace brindlow
