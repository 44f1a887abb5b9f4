#pragma once

#include "manipulation/axes/AxesController.h"
#include "shell/PointerInterfaces.h"

namespace brindlow {

// An arrow or ring of the axes gizmo. Under the pointer it is drawn twice as thick. An arrow points along its own y
// axis, a ring lies around its z axis.
class AxesDirectionalAxis : public engine::Component, public ISelectionHandler, public IGazeEnterExitHandler {
  RECORD(AxesDirectionalAxis);

 public:
  void OnSelect(IGazeRay* ray) override;
  void OnGazeEnter(IGazeRay* ray) override;
  void OnGazeExit(IGazeRay*) override { Owner().SetLocalScale(startingScale_); }
  std::string GetName() const override { return Owner().Name(); }

 protected:
  void OnWake() override { startingScale_ = Owner().LocalScale(); }

 private:
  void OnRelease();

  AxisType axisType_ = AxisType::TranslateX;
  engine::Vec3 startingScale_{1};
};

}  // namespace brindlow
