#pragma once

#include "engine/render/Mesh.h"
#include "inspection/pmi/PMIDimension.h"

namespace brindlow {

// The graphics of one dimension: its lines as the first part, then a part of triangles for each filled block.
struct DimensionMesh {
  engine::MeshData data;
  size_t skipped = 0;  // lines and faces with a missing or non-finite point

  static DimensionMesh Build(const PMIDimension& dimension);  // any thread
};

}  // namespace brindlow
