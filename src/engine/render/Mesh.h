#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Object.h"
#include "engine/render/Vertex.h"

namespace engine {

enum class Topology : uint8_t { Triangles, Lines, Points };

// A run of a mesh's indices with a material of its own.
struct MeshPart {
  uint32_t firstIndex = 0;
  uint32_t indexCount = 0;
  Topology topology = Topology::Triangles;
};

// A point of a point cloud, at half the size of a Vertex.
struct ColoredPoint {
  Vec3 position{0};
  Color32 color;
};

// The arrays of a mesh, made and checked on any thread.
struct MeshData {
  std::shared_ptr<const void> owner;  // keeps the arrays alive; many meshes may share one large block
  std::span<const Vertex> vertices;
  std::span<const ColoredPoint> points;  // in place of `vertices`, for Topology::Points alone
  std::span<const uint32_t> indices;     // into `vertices`; triangles are clockwise seen from the front
  std::vector<MeshPart> parts;           // none: one part of triangles
  Bounds bounds;                         // filled in by Check
  std::string fault;                     // filled in by Check: what is wrong with the arrays, empty if nothing
  bool checked = false;

  static MeshData Take(std::vector<Vertex> vertices, std::vector<uint32_t> indices, std::vector<MeshPart> parts = {});

  // Measures the bounds and looks for indices out of range, parts beyond the array and positions that
  // are no numbers. Mesh does it where it was not done: do it on a worker for large ones.
  void Check();
};

// Vertices and indices that any number of renderers draw. They stay readable here, and reach the
// graphics card in slices over the next frames. Damaged data is logged and replaced by a small
// crossed box that is easy to see.
class Mesh : public Object {
 public:
  explicit Mesh(std::string name = {});  // empty
  Mesh(std::string name, MeshData data);
  ~Mesh() override;

  const std::string& Name() const { return name_; }
  void SetName(std::string name) { name_ = std::move(name); }

  std::span<const Vertex> Vertices() const { return data_.vertices; }
  std::span<const ColoredPoint> Points() const { return data_.points; }
  std::span<const uint32_t> Indices() const { return data_.indices; }
  std::span<const MeshPart> Parts() const { return data_.parts; }
  const Bounds& LocalBounds() const { return data_.bounds; }
  const std::shared_ptr<const void>& DataOwner() const { return data_.owner; }  // for readers on other threads
  bool IsDamaged() const { return damaged_; }

  // Everything that shows the mesh follows at once.
  void SetData(MeshData data);
  // A mesh was given other data.
  static Event<Mesh&>& Edited();

  // Whether a collider has ever taken its shape. Lines and other meshes that change each frame have none.
  bool HasColliders() const { return hasColliders_; }
  void NoteCollider() { hasColliders_ = true; }

  // One direction for each vertex along which outlines widen: usually the mean normal of all vertices
  // at its place. Without them outlines use the normals and gape at sharp edges.
  void SetOutlineNormals(std::vector<PackedDirection> normals);
  std::span<const PackedDirection> OutlineNormals() const { return outlineNormals_; }

  uint32_t RenderSlot() const { return slot_; }  // the renderer's number for it

 private:
  void Adopt(MeshData data);

  std::string name_;
  MeshData data_;
  std::vector<PackedDirection> outlineNormals_;
  uint32_t slot_;
  bool damaged_ = false;
  bool hasColliders_ = false;
};

}  // namespace engine
