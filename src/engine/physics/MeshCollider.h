#pragma once

#include <memory>

#include "engine/physics/Collider.h"
#include "engine/render/Mesh.h"

namespace engine {

class MeshShape;
struct SectionCut;

// The triangles of a mesh, hit on their front sides unless it is two-sided.
class MeshCollider : public Collider {
  RECORD(MeshCollider);

  const std::shared_ptr<engine::Mesh>& Mesh() const { return mesh_; }
  void SetMesh(std::shared_ptr<engine::Mesh> mesh);

  // The normal of a hit on the back then points to the back, towards where the ray came from.
  bool IsTwoSided() const { return isTwoSided_; }
  void SetTwoSided(bool on) { isTwoSided_ = on; }

  Bounds WorldBounds() const override;
  Vec3 ClosestPoint(Vec3 point) const override;

 protected:
  std::optional<Entry> Enter(const Ray& ray, float length) const override { return Enter(ray, length, nullptr); }

 private:
  friend class PhysicsScene;
  // Only what the cut leaves, from both sides: it shows the inside.
  std::optional<Entry> EnterCut(const Ray& ray, float length, const SectionCut& cut) const {
    return Enter(ray, length, &cut);
  }
  std::optional<Entry> Enter(const Ray& ray, float length, const SectionCut* cut) const;
  bool AnyPiece(const Bounds& near, const HullTest& test) const override;
  void Refresh() override;
  std::optional<Bounds> PlacedLocalBounds() const override { return localBounds_; }
  MeshShape& Shape() const;

  std::shared_ptr<engine::Mesh> mesh_;
  bool isTwoSided_ = false;
  Bounds localBounds_;                        // the mesh's
  mutable std::shared_ptr<MeshShape> shape_;  // from the first search on
};

}  // namespace engine
