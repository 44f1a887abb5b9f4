/*
 * Compares the direction to the target with the camera's view in each update, shows the indicator
 * when the angle is too wide, and turns its own object towards the target.
 */
#include "ui/controllers/DirectionViewModel.h"

#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "input/pointer/GazeManager.h"
#include "input/pointer/GazeRayHandler.h"

using namespace engine;

namespace brindlow {

COMPONENT(DirectionViewModel, FIELD(angle_), FIELD(indicator_).Required(), FIELD(target_))

void DirectionViewModel::OnUpdate() {
  const Camera* camera = Camera::Main();
  const GazeManager* rays = GazeManager::Instance;
  if (!camera || !target_ || (rays && rays->PointerRay()->IsOnHologram())) return indicator_->SetActive(false);
  const SceneObject& eyes = camera->Owner();
  // With the default of 45, a target 30 degrees off the middle hides the indicator and one at 90
  // shows it.
  const bool isOutOfView = AngleBetween(eyes.Forward(), target_->Position() - eyes.Position()) > angle_;
  indicator_->SetActive(isOutOfView);
  if (isOutOfView) Owner().SetRotation(LookRotation(eyes.Forward(), target_->Position() - Owner().Position()));
}

}  // namespace brindlow
