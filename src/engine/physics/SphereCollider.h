#pragma once

#include "engine/physics/SolidCollider.h"

namespace engine {

// Stays round under uneven scales and grows with the greatest.
class SphereCollider : public SolidCollider {
  RECORD(SphereCollider);

  Vec3 Centre() const { return centre_; }
  float Radius() const { return radius_; }
  void SetRadius(float radius);

 protected:
  Hull WorldHull() const override;

 private:
  Vec3 centre_{0};
  float radius_ = 0.5f;
};

}  // namespace engine
