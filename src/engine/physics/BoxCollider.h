#pragma once

#include "engine/physics/SolidCollider.h"

namespace engine {

class BoxCollider : public SolidCollider {
  RECORD(BoxCollider);

  Vec3 Centre() const { return centre_; }  // in the owner's space, as is the size
  void SetCentre(Vec3 centre);
  Vec3 Size() const { return size_; }
  void SetSize(Vec3 size);

  Vec3 ClosestPoint(Vec3 point) const override;

 protected:
  Hull WorldHull() const override;
  std::optional<Entry> Enter(const Ray& ray, float length) const override;

 private:
  Vec3 centre_{0};
  Vec3 size_{1};
};

}  // namespace engine
