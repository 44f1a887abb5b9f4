#pragma once

#include <cstdint>
#include <vector>

#include "engine/render/BufferPool.h"

namespace engine {

class Mesh;
class RenderScene;

// The one large vertex buffer and index buffer that all meshes lie in.
class GeometryStore {
 public:
  GeometryStore(gpu::Device& device, RenderScene& scene);

  // Takes new and changed meshes, and uploads up to `budget` bytes of new ones; of changed ones all.
  size_t Update(size_t budget);  // gives how much of the budget it has used
  size_t PendingBytes() const;
  void Reserve(size_t vertexCount, size_t indexCount);

  gpu::Handle Vertices() const { return vertices_.Buffer(); }
  gpu::Handle Indices() const { return indices_.Buffer(); }
  gpu::Handle OutlineNormals() const { return outlineNormals_.Buffer(); }

 private:
  struct Place {
    BufferPool::Range vertices, indices, outlineNormals;
    size_t uploaded = 0;  // bytes, vertices first
    bool isThere = false;
    bool isPending = false;
  };

  void Release(Place& place);
  void Prepare(Place& place, const Mesh& mesh);
  size_t Upload(Place& place, const Mesh& mesh, size_t budget);
  void WriteVertices(const Place& place, const Mesh& mesh, size_t fromByte, size_t toByte);
  void Finish(uint32_t slot, const Mesh& mesh);

  RenderScene& scene_;
  BufferPool vertices_, indices_, outlineNormals_;
  std::vector<Place> places_;  // by the mesh's slot
  std::vector<uint32_t> pending_;
  size_t firstPending_ = 0;
};

}  // namespace engine
