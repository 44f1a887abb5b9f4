#pragma once

#include "engine/physics/SolidCollider.h"

namespace engine {

// Upright in the owner's space. Its ends stay round under uneven scales.
class CapsuleCollider : public SolidCollider {
  RECORD(CapsuleCollider);

  void SetRadius(float radius);

 protected:
  Hull WorldHull() const override;

 private:
  Vec3 centre_{0};
  float radius_ = 0.5f;
  float height_ = 2;  // from end to end; at least a sphere's
};

}  // namespace engine
