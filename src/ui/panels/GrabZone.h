#pragma once

#include "engine/core/SceneObject.h"

namespace engine {
class BoxCollider;
}

namespace brindlow {

// The collider by which a panel is grabbed: it covers a header up to the buttons at its right end, a little
// in front of it. Lengths are canvas units.
class GrabZone {
 public:
  // Adds the collider if there is none. Changes nothing while the size is the same.
  void Fit(engine::SceneObject& header, engine::Vec2 size, float extraButtonSpace, engine::Vec2 offset);

 private:
  engine::Ref<engine::BoxCollider> interactionZone_;
  engine::Vec2 previousSizeDelta_{0};
};

}  // namespace brindlow
