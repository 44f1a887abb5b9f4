/*
 * Starts the controller's drag when the right controller's ray selects this part, and listens for
 * the trigger's release only from then on.
 */
#include "manipulation/axes/AxesDirectionalAxis.h"

#include "engine/data/Fields.h"
#include "manipulation/Pointer.h"

namespace brindlow {

COMPONENT(AxesDirectionalAxis, FIELD(axisType_))

void AxesDirectionalAxis::OnGazeEnter(IGazeRay*) {
  // An arrow keeps its length along y, and a ring its radius, as it grows only along z.
  Owner().SetLocalScale(startingScale_ * engine::Vec3(axisType_ < AxisType::RotateX ? 2 : 1, 1, 2));
}

void AxesDirectionalAxis::OnSelect(IGazeRay* ray) {
  if (ray != Pointer::Ray()) return;
  Owner().GetInParents<AxesController>()->Manipulate(axisType_);
  Pointer::Hand()->TriggerReleased.Add(this, &AxesDirectionalAxis::OnRelease);
}

void AxesDirectionalAxis::OnRelease() {
  Pointer::Hand()->TriggerReleased.RemoveAll(this);
  Owner().GetInParents<AxesController>(engine::Reach::InactiveToo)->Release();
}

}  // namespace brindlow
