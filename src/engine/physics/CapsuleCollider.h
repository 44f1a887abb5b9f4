#pragma once

#include "engine/physics/SolidCollider.h"

namespace engine {

// Upright in the owner's space. Its ends stay round under uneven scales.
class CapsuleCollider : public SolidCollider {
  RECORD(CapsuleCollider);

  Vec3 Centre() const { return centre_; }
  void SetCentre(Vec3 centre);
  float Radius() const { return radius_; }
  void SetRadius(float radius);
  float Height() const { return height_; }  // from end to end; at least a sphere's
  void SetHeight(float height);

 protected:
  Hull WorldHull() const override;

 private:
  Vec3 centre_{0};
  float radius_ = 0.5f;
  float height_ = 2;
};

}  // namespace engine
