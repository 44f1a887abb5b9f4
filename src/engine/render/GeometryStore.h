#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "engine/render/gl/Device.h"

namespace engine {

class Mesh;
class RenderScene;

// Hands out stretches of a growing array. Freed ones are joined and used again.
class RangeAllocator {
 public:
  uint32_t Take(uint32_t count);  // its start; may lie beyond the present size
  void Free(uint32_t start, uint32_t count);
  uint32_t End() const { return end_; }

 private:
  std::map<uint32_t, uint32_t> free_;              // start to count
  std::multimap<uint32_t, uint32_t> freeByCount_;  // count to start
  void Forget(std::map<uint32_t, uint32_t>::iterator range);
  uint32_t end_ = 0;
};

// The one large vertex buffer and index buffer that all meshes lie in.
class GeometryStore {
 public:
  GeometryStore(gpu::Device& device, RenderScene& scene);
  ~GeometryStore();

  // Takes new and changed meshes, and uploads up to `budget` bytes of new ones; of changed ones all.
  void Update(size_t budget);
  size_t PendingBytes() const;
  void Reserve(size_t vertexCount, size_t indexCount);

  gpu::Handle Vertices() const { return vertices_.buffer; }
  gpu::Handle Indices() const { return indices_.buffer; }
  gpu::Handle OutlineNormals() const { return outlineNormals_.buffer; }

 private:
  struct Pool {
    gpu::Handle buffer = 0;
    uint32_t elementBytes;
    uint32_t capacity = 0;
    uint32_t used = 0;  // at most, so far
    RangeAllocator ranges;
  };
  struct Place {
    uint32_t firstVertex = 0, vertexCount = 0;
    uint32_t firstIndex = 0, indexCount = 0;
    uint32_t firstNormal = 0, normalCount = 0;
    size_t uploaded = 0;  // bytes, vertices first
    bool isThere = false;
    bool isPending = false;
  };

  void Grow(Pool& pool, uint32_t capacity);
  void Release(Place& place);
  void Prepare(uint32_t slot, const Mesh& mesh);
  size_t Upload(Place& place, const Mesh& mesh, size_t budget);
  void Finish(uint32_t slot, const Mesh& mesh);

  gpu::Device& device_;
  RenderScene& scene_;
  Pool vertices_{.elementBytes = 32};
  Pool indices_{.elementBytes = 4};
  Pool outlineNormals_{.elementBytes = 4};
  std::vector<Place> places_;  // by the mesh's slot
  std::vector<uint32_t> pending_;
  size_t firstPending_ = 0;
};

}  // namespace engine
