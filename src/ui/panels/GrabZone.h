#pragma once

#include "engine/core/SceneObject.h"

namespace engine {
class BoxCollider;
}

namespace brindlow {

// The collider by which a panel is grabbed. It lies slightly in front of a header and leaves out the buttons at its
// right end. Lengths are canvas units.
class GrabZone {
 public:
  // Adds the collider if there is none. Changes nothing while the size is the same.
  void Fit(engine::SceneObject& header, engine::Vec2 size, float extraButtonSpace, engine::Vec2 offset);

 private:
  engine::Ref<engine::BoxCollider> interactionZone_;
  engine::Vec2 previousSizeDelta_{0};
};

}  // namespace brindlow
