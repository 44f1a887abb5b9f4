#pragma once

#include "manipulation/box/ManipulationHandler.h"

namespace brindlow {

// The box with which an animation's end is chosen. The first axis that is dragged is the only one until a reset.
class OrthogonalAnimationManipulationHandler : public ManipulationHandler {
  RECORD(OrthogonalAnimationManipulationHandler);

 public:
  void HandleManipulationBegun(HandleType handleType, ManipulationHandle* handle) override;
  void DisableManipulationBox(engine::SceneObject* defaultParentTransform = nullptr) override;
  void ResetHandleGrabbed();

 private:
  void HideNonSelectedHandles();

  HandleType currentHandleType_ = HandleType::None;
};

}  // namespace brindlow
