/*
 * Reduces a collider to one convex hull in world space, from which bounds, overlap tests, closest
 * point and ray entry all derive.
 */
#pragma once

#include "engine/physics/Collider.h"
#include "engine/physics/Hull.h"

namespace engine {

// A collider of one convex piece.
class SolidCollider : public Collider {
 public:
  Bounds WorldBounds() const override { return WorldHull().Limits(); }
  Vec3 ClosestPoint(Vec3 point) const override;

 protected:
  // ClosestPoint and Enter read just its first and last point.
  virtual Hull WorldHull() const = 0;
  std::optional<Entry> Enter(const Ray& ray, float length) const override;

 private:
  bool AnyPiece(const Bounds& near, const HullTest& test) const override;
};

}  // namespace engine
