#pragma once

#include <memory>
#include <vector>

#include "engine/render/Mesh.h"

namespace brindlow {

using CloudPoint = engine::ColoredPoint;

// A block of a scan's points, which becomes one mesh and is shared with it. Any thread.
struct PointMeshData {
  static constexpr size_t MAX_MESH_SIZE = 65535;

  std::vector<CloudPoint> Points;
};

// The blocks of one read. Every block but the last is full.
class PointBlocks {
 public:
  void AddNewPoint(const CloudPoint& point) {
    if (blocks_.empty() || blocks_.back()->Points.size() == PointMeshData::MAX_MESH_SIZE) StartBlock();
    blocks_.back()->Points.push_back(point);
  }
  // The checked arrays of a mesh for each block; they keep the block alive. Leaves this empty.
  std::vector<engine::MeshData> TakeMeshData();

 private:
  void StartBlock();

  std::vector<std::shared_ptr<PointMeshData>> blocks_;
};

}  // namespace brindlow
