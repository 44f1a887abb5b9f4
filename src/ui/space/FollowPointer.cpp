/*
 * Puts its owner where the pointer ray ends and shows its children only off panels.
 */
#include "ui/space/FollowPointer.h"

#include "engine/data/Fields.h"
#include "input/pointer/GazeRayHandler.h"

namespace brindlow {

COMPONENT(FollowPointer)

void FollowPointer::OnLateUpdate() {
  if (!GazeManager::Instance) return;
  const GazeRayHandler& ray = *GazeManager::Instance->PointerRay();
  // The old state equals IsOnUI only when it flips, so children are switched only then.
  if (std::exchange(isOn_, !ray.IsOnUI()) == ray.IsOnUI())
    for (engine::SceneObject* child : Owner().Children()) child->SetActive(isOn_);
  if (!isOn_) return;
  Owner().SetPosition(ray.Position());
  Owner().SetForward(ray.Normal());
}

}  // namespace brindlow
