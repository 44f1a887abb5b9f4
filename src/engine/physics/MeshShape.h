#pragma once

#include <array>
#include <memory>
#include <optional>
#include <vector>

#include "engine/core/Tasks.h"
#include "engine/physics/BoxTree.h"
#include "engine/render/Mesh.h"

namespace engine {

// The triangles of a mesh for searches, shared by all colliders of the mesh. The first search has a tree built on a
// worker; until that is done every triangle is tested, which for the few meshes near a ray is faster than waiting. Main
// thread only.
class MeshShape {
 public:
  static std::shared_ptr<MeshShape> Of(const Mesh& mesh);
  explicit MeshShape(const Mesh& mesh);
  ~MeshShape();

  bool IsCurrent(const Mesh& mesh) const;  // false when the mesh was given other data since

  // Numbered over those parts of the mesh that have triangles.
  std::array<Vec3, 3> Triangle(uint32_t number) const { return triangles_.Corners(number); }

  // Has the tree built ahead of the first search, for a large mesh that many rays will cross. True once searches are
  // quick.
  bool PrepareSearch() { return triangles_.count <= kFewTriangles || IsTreeReady(); }

  // As BoxTree::Search, in the mesh's space.
  template <class Reach, class Visit>
  void Search(const float& limit, const Reach& reach, const Visit& visit) {
    if (IsTreeReady()) {
      tree_.Search(limit, reach, visit);
    } else {
      for (uint32_t i = 0; i < triangles_.count && limit >= 0; ++i) visit(i);
    }
  }

 private:
  struct Triangles {
    struct Run {
      uint32_t firstNumber;
      uint32_t firstIndex;
    };
    std::shared_ptr<const void> owner;  // keeps the arrays for workers
    std::span<const Vertex> vertices;
    std::span<const uint32_t> indices;
    std::vector<Run> runs;
    uint32_t count = 0;

    std::array<Vec3, 3> Corners(uint32_t number) const;
    BoxTree BuildTree() const;
  };
  static constexpr uint32_t kFewTriangles = 24;  // as quick without a tree

  bool IsTreeReady();

  uint64_t mesh_;
  Triangles triangles_;
  BoxTree tree_;
  std::optional<Job<BoxTree>> building_;
  bool isBuilt_ = false;
};

}  // namespace engine
