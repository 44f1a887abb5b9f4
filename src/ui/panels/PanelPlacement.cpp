#include "ui/panels/PanelPlacement.h"

#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "ui/panels/BasePanelBehaviour.h"

namespace brindlow {

void PlaceFromEyes(BasePanelBehaviour& panel, engine::Vec3 fromEyes) {
  const engine::Camera* camera = engine::Camera::Main();
  if (!camera) return;
  const engine::SceneObject& eyes = camera->Owner();
  panel.Owner().SetPosition(eyes.Position() + engine::FromAngles({0, eyes.Angles().y, 0}) * fromEyes);
}

void SetOpeningPlace(BasePanelBehaviour& panel, engine::Vec3 fromEyes) {
  panel.SetSummonPanelAction([&panel, fromEyes] { PlaceFromEyes(panel, fromEyes); });
}

}  // namespace brindlow
