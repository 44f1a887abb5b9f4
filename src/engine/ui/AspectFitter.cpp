/*
 * Derives the size from the parent's size and the ratio, again in each late update.
 */
#include "engine/ui/AspectFitter.h"

#include "engine/data/Fields.h"

namespace engine {

COMPONENT(AspectFitter, FIELD(aspectRatio_), FIELD(mode_))

void AspectFitter::SetAspectRatio(float ratio) {
  aspectRatio_ = ratio;
  Resize();
}

void AspectFitter::SetMode(AspectMode mode) {
  mode_ = mode;
  Resize();
}

void AspectFitter::Resize() {
  const auto* parent = Owner().Parent() ? Owner().Parent()->Get<RectTransform>() : nullptr;
  // Written as a negation so that NaN is refused, too.
  if (!parent || !(aspectRatio_ > 0) || !std::isfinite(aspectRatio_)) return;
  const Vec2 room = parent->Size();
  const float byHeight = room.y * aspectRatio_;
  // In a parent of 400 by 100, ratio 2 gives 200 by 100 to fit and 400 by 200 to cover.
  const float width = mode_ == AspectMode::FitInParent ? std::min(room.x, byHeight) : std::max(room.x, byHeight);
  const Vec2 size{width, width / aspectRatio_};
  if (RectOf(Owner()).Size() != size) RectOf(Owner()).SetSize(size);
}

}  // namespace engine
