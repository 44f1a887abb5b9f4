#pragma once

#include <memory>
#include <span>
#include <stop_token>
#include <vector>

#include "engine/render/Mesh.h"

namespace engine {

// The agent that the mesh is made for, and the mesh's detail. Metres and degrees.
struct NavMeshSettings {
  float agentRadius = 0.5f;
  float agentHeight = 2;
  float agentSlope = 45;
  float agentClimb = 0.4f;
  float minRegionArea = 2;  // smaller islands are dropped, unless they reach across a tile's edge
  int tileSize = 128;       // in voxels, which are a third of the radius wide
};

// Triangles at a place in the world, safe to read on any thread.
struct NavMeshSource {
  std::shared_ptr<const void> owner;  // keeps the arrays alive
  std::span<const Vertex> vertices;
  std::span<const uint32_t> indices;
  Bounds localBounds;
  Mat4 toWorld{1};
};

// One source for each part of the mesh that has triangles.
void AppendNavMeshSources(std::vector<NavMeshSource>& sources, const Mesh& mesh, const Mat4& toWorld);

// The walkable surface, facing up, one or two centimetres above the geometry it was found on.
struct NavMeshTriangulation {
  std::vector<Vec3> vertices;
  std::vector<uint32_t> indices;
};

// Finds where the agent can stand within `volume`. Takes long: call it in a job. Tiles are built on all cores;
// sites of several hundred metres get coarser voxels. Empty when cancelled.
NavMeshTriangulation BuildNavMesh(std::span<const NavMeshSource> sources, const Bounds& volume,
                                  const NavMeshSettings& settings, std::stop_token cancel = {});

}  // namespace engine
