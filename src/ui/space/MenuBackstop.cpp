/*
 * Finds where a line first crosses an enabled backstop, from a list that they join and leave as
 * they are switched.
 */
#include "ui/space/MenuBackstop.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"

using namespace engine;

namespace brindlow {

COMPONENT(MenuBackstop)

namespace {
std::vector<MenuBackstop*> backstops;
}  // namespace

void MenuBackstop::OnEnable() {
  backstops.push_back(this);
}
void MenuBackstop::OnDisable() {
  std::erase(backstops, this);
}

float MenuBackstop::FirstBetween(Vec3 from, Vec3 to) {
  float first = 1;
  for (const MenuBackstop* backstop : backstops) first = std::min(first, backstop->Cut(from, to));
  return first;
}

float MenuBackstop::Cut(Vec3 from, Vec3 to) const {
  const Vec3 start = Owner().ToLocal(from), end = Owner().ToLocal(to);
  // Both ends on one side means no crossing, and keeps the divisor below from being zero.
  if ((start.z < 0) == (end.z < 0)) return 1;
  // From z -1 to z 3 this gives -1 / -4 = 0.25.
  const float part = start.z / (start.z - end.z);
  const Vec2 at = Vec2(start + (end - start) * part);
  return std::max(std::abs(at.x), std::abs(at.y)) <= 0.5f ? part : 1;
}

}  // namespace brindlow
