#pragma once

#include <memory>

#include "engine/physics/Collider.h"
#include "engine/render/Mesh.h"

namespace engine {

class MeshShape;

// The triangles of a mesh, hit on their front sides.
class MeshCollider : public Collider {
  RECORD(MeshCollider);

  const std::shared_ptr<engine::Mesh>& Mesh() const { return mesh_; }
  void SetMesh(std::shared_ptr<engine::Mesh> mesh);

  Bounds WorldBounds() const override;
  Vec3 ClosestPoint(Vec3 point) const override;

 protected:
  std::optional<Entry> Enter(const Ray& ray, float length) const override;

 private:
  bool AnyPiece(const Bounds& near, const HullTest& test) const override;
  void Refresh() override;
  Bounds PlacedBounds() const override;
  MeshShape& Shape() const;

  std::shared_ptr<engine::Mesh> mesh_;
  Bounds localBounds_;                        // the mesh's
  mutable std::shared_ptr<MeshShape> shape_;  // from the first search on
};

}  // namespace engine
