#include "scenes/pointclouds/PointMeshData.h"

#include <array>
#include <numeric>

#include "engine/core/Tasks.h"

using namespace engine;

namespace brindlow {

namespace {

// 0, 1, 2, …: the same for every block.
std::span<const uint32_t> Indices(size_t count) {
  static const auto all = [] {
    std::array<uint32_t, PointMeshData::MAX_MESH_SIZE> indices;
    std::iota(indices.begin(), indices.end(), 0u);
    return indices;
  }();
  return std::span(all).first(count);
}

MeshData MeshDataOf(const std::shared_ptr<PointMeshData>& block) {
  block->Points.shrink_to_fit();
  const auto count = static_cast<uint32_t>(block->Points.size());
  MeshData data{.owner = block,
                .points = block->Points,
                .indices = Indices(count),
                .parts = {{.indexCount = count, .topology = Topology::Points}}};
  data.Check();
  return data;
}

}  // namespace

void PointBlocks::StartBlock() {
  blocks_.push_back(std::make_shared<PointMeshData>());
  blocks_.back()->Points.reserve(PointMeshData::MAX_MESH_SIZE);
}

std::vector<MeshData> PointBlocks::TakeMeshData() {
  std::vector<MeshData> meshes(blocks_.size());
  ParallelFor(blocks_.size(), 1, [&](size_t i) { meshes[i] = MeshDataOf(blocks_[i]); });
  blocks_.clear();
  return meshes;
}

}  // namespace brindlow
