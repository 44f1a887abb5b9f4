// One square of a navigation mesh. Only for BuildNavMesh.
#pragma once

#include "engine/navigation/BuildNavMesh.h"

namespace engine {

// A run of a source's triangles.
struct NavMeshChunk {
  const NavMeshSource* source = nullptr;
  std::span<const uint32_t> indices;
  Bounds bounds;  // in the world
};

struct NavMeshTile {
  Vec2 corner{0};  // its lowest x and z
  float voxelSize = 0;
  Bounds volume;                            // of the whole mesh: nothing outside it is walkable
  std::vector<const NavMeshChunk*> chunks;  // that touch the tile or its border
};

// How far a tile looks into its neighbours, so that their edges meet.
int BorderVoxels(const NavMeshSettings& settings, float voxelSize);

// Empty when cancelled, and with a line in the log when it fails.
NavMeshTriangulation BuildNavMeshTile(const NavMeshTile& tile, const NavMeshSettings& settings,
                                      const std::stop_token& cancel);

}  // namespace engine
