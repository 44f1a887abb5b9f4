/*
 * Locks the box to one axis at a time. The first handle grabbed sets currentHandleType_, and
 * HideNonSelectedHandles then leaves only that axis's handles active. None means that no axis is
 * chosen, so the next grab may take any of the three.
 */
#include "pathanalysis/animation/OrthogonalAnimationManipulationHandler.h"

#include "engine/data/Fields.h"

namespace brindlow {

COMPONENT(OrthogonalAnimationManipulationHandler, BASE(ManipulationHandler))

void OrthogonalAnimationManipulationHandler::HandleManipulationBegun(HandleType handleType,
                                                                     ManipulationHandle* handle) {
  ManipulationHandler::HandleManipulationBegun(handleType, handle);
  // The first axis wins: after a grab of OrthPositionX, one of OrthPositionY reaches the base
  // class but ends here, with the X handles still the ones shown.
  if (currentHandleType_ != HandleType::None) return;
  currentHandleType_ = handleType;
  HideNonSelectedHandles();
}

void OrthogonalAnimationManipulationHandler::DisableManipulationBox(engine::SceneObject* defaultParentTransform) {
  ManipulationHandler::DisableManipulationBox(defaultParentTransform);
  currentHandleType_ = HandleType::None;
}

void OrthogonalAnimationManipulationHandler::ResetHandleGrabbed() {
  currentHandleType_ = HandleType::None;
  HideNonSelectedHandles();
}

void OrthogonalAnimationManipulationHandler::HideNonSelectedHandles() {
  // With None, all three lists become active, which is how ResetHandleGrabbed brings the hidden
  // axes back.
  const auto show = [this](const Objects& handles, HandleType axis) {
    for (engine::SceneObject* handle : handles)
      handle->SetActive(currentHandleType_ == HandleType::None || currentHandleType_ == axis);
  };
  show(orthogonalPosXHandles_, HandleType::OrthPositionX);
  show(orthogonalPosYHandles_, HandleType::OrthPositionY);
  show(orthogonalPosZHandles_, HandleType::OrthPositionZ);
}

}  // namespace brindlow
