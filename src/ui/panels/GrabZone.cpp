/*
 * Fits a box collider to a header, and does the work only when the size differs from the last one
 * fitted.
 */
#include "ui/panels/GrabZone.h"

#include "engine/math/Math.h"
#include "engine/physics/BoxCollider.h"

using namespace engine;

namespace brindlow {

namespace {
constexpr float kButtonSpace = 120;
}

void GrabZone::Fit(SceneObject& header, Vec2 size, float extraButtonSpace, Vec2 offset) {
  if (!interactionZone_) interactionZone_ = header.GetOrAdd<BoxCollider>();
  const Vec2 change = size - previousSizeDelta_;
  if (glm::dot(change, change) < 1e-10f) return;
  previousSizeDelta_ = size;
  // For a width of 1000 without extra space or offset, the box is 880 wide around -60: it runs
  // from -500 to 380 and leaves 120 free.
  interactionZone_->SetCentre({-kButtonSpace / 2 - offset.x, offset.y, -2});
  interactionZone_->SetSize({size.x - (extraButtonSpace + kButtonSpace), size.y, 1});
}

}  // namespace brindlow
