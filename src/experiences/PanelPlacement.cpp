/*
 * Gives a panel an action that places it near the user when it is summoned.
 */
#include "experiences/PanelPlacement.h"

#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "ui/panels/BasePanelBehaviour.h"

namespace brindlow {

void OpenBesideView(BasePanelBehaviour& panel, float degreesToTheRight) {
  panel.SetSummonPanelAction([&panel, degreesToTheRight] {
    // 1.35 ahead of the eyes and 0.15 below them.
    constexpr engine::Vec3 kAhead(0, -0.15f, 1.35f);
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera) return;
    const engine::SceneObject& eyes = camera->Owner();
    // Uses only the y angle of the view, read at the time of summoning, so looking up or down
    // doesn't move the panel off its height.
    panel.Owner().SetPosition(eyes.Position() +
                              engine::FromAngles({0, eyes.Angles().y + degreesToTheRight, 0}) * kAhead);
  });
}

}  // namespace brindlow
