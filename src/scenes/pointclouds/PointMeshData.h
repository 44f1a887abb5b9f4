#pragma once

#include <memory>
#include <vector>

#include "engine/render/Mesh.h"

namespace brindlow {

class MemoryBlock;

using CloudPoint = engine::ColoredPoint;

// A block of a scan's points, which becomes one mesh and is shared with it. Any thread.
struct PointMeshData {
  static constexpr size_t MAX_MESH_SIZE = 65535;

  std::shared_ptr<MemoryBlock> Memory;  // shared with a neighbour
  std::span<CloudPoint> Points;
};

// The blocks of one read. Every block but the last is full.
class PointBlocks {
 public:
  void AddNewPoints(std::span<const CloudPoint> points);
  // The checked arrays of a mesh for each block; they keep the block alive. Leaves this empty.
  std::vector<engine::MeshData> TakeMeshData();

 private:
  void StartBlock();

  std::vector<PointMeshData> blocks_;
};

}  // namespace brindlow
