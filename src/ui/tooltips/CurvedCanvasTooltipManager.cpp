/*
 * Places the shared tooltip on a curved canvas. The target's corner is taken into the canvas's
 * flat local space, kept within the edges there, and only then mapped onto the curve.
 */
#include "ui/tooltips/CurvedCanvasTooltipManager.h"

#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/ui/Canvas.h"

using namespace engine;

namespace brindlow {

COMPONENT(CurvedCanvasTooltipManager, BASE(BaseTooltipManager), FIELD(canvasEdgePadding_))

void CurvedCanvasTooltipManager::Initialise() {
  Instance = this;
  BaseTooltipManager::Initialise();
}

void CurvedCanvasTooltipManager::ShowTooltipTooltip(const GraphicsSettingsTooltip& tooltip) {
  ShowTooltip(tooltip.TooltipName, tooltip.TooltipDescription, tooltip.TooltipRectTransform);
}

// The panel stays a child of this object, so that it outlives the canvas.
void CurvedCanvasTooltipManager::PlaceAt(const RectTransform& target) {
  const Canvas* canvas = Canvas::RootOf(target.Owner());
  if (!canvas) return BaseTooltipManager::PlaceAt(target);
  SceneObject& surface = canvas->Owner();
  const Rect room = RectOf(surface).LocalRect();
  const Vec2 size = RectOf(Panel()).Size();
  Vec2 corner(surface.ToLocal(target.Owner().ToWorld(Vec3(target.LocalRect().min, 0))));
  // The panel extends right and down from this corner, so its width limits x and its height limits
  // y. With a right edge at 500, padding 50 and width 200, x is at most 250.
  corner.x = std::min(corner.x, room.max.x - canvasEdgePadding_ - size.x);
  corner.y = std::max(corner.y, room.min.y + canvasEdgePadding_ + size.y);
  // The normal is taken at the middle of the panel's top edge, so that the panel follows the curve
  // at its centre rather than at its left corner.
  const Vec3 facing = -canvas->NormalAt(corner + Vec2(size.x / 2, 0));
  Owner().SetPose(canvas->ToWorld(corner), LookRotation(facing, surface.Up()));
  // Dividing by the panel's own scale cancels it out: 0.001 / 2 gives 0.0005 here, which the
  // panel's 2 turns back into 0.001.
  Owner().SetLocalScale(Vec3(surface.WorldScale().x / Panel().LocalScale().x));
}

}  // namespace brindlow
