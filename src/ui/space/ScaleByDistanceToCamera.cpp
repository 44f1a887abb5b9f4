/*
 * Sets a uniform scale on its owner from its distance to the main camera, late in each frame.
 */
#include "ui/space/ScaleByDistanceToCamera.h"

#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"

using namespace engine;

namespace brindlow {

COMPONENT(ScaleByDistanceToCamera, FIELD(scaleWhenNear_), FIELD(scaleWhenFar_), FIELD(nearDistance_),
          FIELD(farDistance_), FIELD(ignoreParentScale_))

void ScaleByDistanceToCamera::OnLateUpdate() {
  const Camera* camera = Camera::Main();
  if (!camera) return;
  const float distance = glm::distance(camera->Owner().Position(), Owner().Position());
  // By default, 1 unit away gives 0.1 and 10 units give 1.
  float scale = Lerp(scaleWhenNear_, scaleWhenFar_, InverseLerp(nearDistance_, farDistance_, distance));
  if (const SceneObject* parent = Owner().Parent(); parent && ignoreParentScale_) {
    const float parentScale = parent->WorldScale().x;
    // Under a parent of scale 2, a wanted 0.5 becomes a local 0.25. A zero scale can't be divided
    // out.
    if (parentScale != 0) scale /= parentScale;
  }
  Owner().SetLocalScale(Vec3(scale));
}

}  // namespace brindlow
