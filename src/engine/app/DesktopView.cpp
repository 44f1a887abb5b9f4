/*
 * Fits panels into the window by reckoning in the eye's own space, where the window's edge lies at
 * HalfSize() times the distance ahead. KeepInside and DockAtBottom need a main camera, which
 * IsInUse() checks for.
 */
#include "engine/app/DesktopView.h"

#include "engine/app/Application.h"
#include "engine/devices/DesktopDevice.h"
#include "engine/devices/Devices.h"
#include "engine/render/Camera.h"
#include "engine/ui/RectTransform.h"

namespace engine {
namespace {

constexpr float kInside = 0.98f;       // of the window, which leaves a margin
constexpr float kDockDistance = 0.7f;  // metres: before the panels

}  // namespace

bool DesktopView::IsInUse() {
  return Application::Exists() && Application::Get().IsAtDesk() && Camera::Main();
}

void DesktopView::TraceUntilRelease() {
  if (!IsInUse()) return;
  if (auto* desktop = dynamic_cast<DesktopDevice*>(&Devices::Get().Current())) desktop->TraceUntilRelease();
}

Vec2 DesktopView::HalfSize() {
  const Camera* camera = Camera::Main();
  // The field of view is the vertical one: 60 degrees give tan 30° = 0.577, and a window of 16:9
  // then has a half width of 1.026.
  const float height = std::tan(glm::radians(camera ? camera->FieldOfView() : 60) / 2);
  return {height * Application::Get().WindowAspect(), height};
}

void DesktopView::KeepInside(SceneObject& mover, const RectTransform& rectangle) {
  const SceneObject& eye = Camera::Main()->Owner();
  Vec2 over(0), under(0);
  for (const Vec3 corner : rectangle.WorldCorners()) {
    const Vec3 seen = eye.ToLocal(corner);
    // A corner beside or behind the eye has no place in the window to measure from, so the panel
    // stays where it is.
    if (seen.z <= 0) return;
    const Vec2 edge = HalfSize() * kInside * seen.z;
    over = glm::max(over, Vec2(seen) - edge);
    under = glm::max(under, -edge - Vec2(seen));
  }
  // Both are zero or more, so a panel that is wholly inside doesn't move. The shift has no depth
  // in the eye's space, which keeps the distance.
  mover.SetPosition(mover.Position() + eye.Rotation() * Vec3(under - over, 0));
}

void DesktopView::DockAtBottom(SceneObject& mover, const RectTransform& rectangle, float height) {
  const SceneObject& eye = Camera::Main()->Owner();
  const Vec2 half = HalfSize() * kDockDistance;
  auto corners = rectangle.WorldCorners();
  const Vec2 size(glm::distance(corners[0], corners[3]), glm::distance(corners[0], corners[1]));
  if (size.x <= 0 || size.y <= 0) return;  // not laid out yet
  // The factor applies to the present scale, so docking again changes nothing once the size is
  // right. In a narrow window the width decides, and the panel stays lower than `height`.
  mover.SetLocalScale(mover.LocalScale() * std::min(2 * half.y * height / size.y, 2 * half.x * kInside / size.x));
  mover.SetRotation(eye.Rotation());
  // Scaling and turning have moved the corners, so they are read again before the lower edge's
  // middle is brought to its place.
  corners = rectangle.WorldCorners();
  const Vec3 wanted = eye.ToWorld({0, -half.y * kInside, kDockDistance});
  mover.SetPosition(mover.Position() + wanted - (corners[0] + corners[3]) / 2.0f);
}

}  // namespace engine
