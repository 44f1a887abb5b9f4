/*
 * Hangs the two overlays on the controllers' transforms once, on waking, and hands them out
 * through static getters that read the manager that woke last. Without a controller manager at
 * that moment the overlays keep their parents, since nothing here tries again.
 */
#include "ui/controllers/ControllerOverlayManager.h"

#include "engine/data/Fields.h"
#include "input/controllers/KelvaneControllerManager.h"

namespace brindlow {

COMPONENT(ControllerOverlayManager, FIELD(pointerController_).Required(), FIELD(otherController_).Required())

void ControllerOverlayManager::OnWake() {
  // Set before the early return, so that the getters work even when there are no controllers.
  instance_ = this;
  const KelvaneControllerManager* controllers = KelvaneControllerManager::Instance;
  if (!controllers) return;
  pointerController_->Owner().SetParent(controllers->ControllerTransform(ControllerHandedness::Right),
                                        engine::KeepPose::Local);
  otherController_->Owner().SetParent(controllers->ControllerTransform(ControllerHandedness::Left),
                                      engine::KeepPose::Local);
}

ControllerOverlayViewModel* ControllerOverlayManager::PointerController() {
  return instance_ ? instance_->pointerController_.Get() : nullptr;
}

ControllerOverlayViewModel* ControllerOverlayManager::OtherController() {
  return instance_ ? instance_->otherController_.Get() : nullptr;
}

}  // namespace brindlow
