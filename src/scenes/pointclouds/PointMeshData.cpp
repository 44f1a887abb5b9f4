/*
 * Collects points in blocks of fixed capacity and turns each block into the arrays of a mesh
 * without copying the points. AddNewPoints fills the last block and starts another when it is
 * full; TakeMeshData hands all of them over and starts afresh.
 */
#include "scenes/pointclouds/PointMeshData.h"

#include <array>
#include <numeric>

#include "engine/core/Tasks.h"
#include "model/file/MemoryBlock.h"

using namespace engine;

namespace brindlow {

namespace {

// 0, 1, 2, …: one array for all blocks.
std::span<const uint32_t> Indices(size_t count) {
  static const auto all = [] {
    std::array<uint32_t, PointMeshData::MAX_MESH_SIZE> indices;
    std::iota(indices.begin(), indices.end(), 0u);
    return indices;
  }();
  return std::span(all).first(count);
}

MeshData MeshDataOf(const PointMeshData& block) {
  const auto count = static_cast<uint32_t>(block.Points.size());
  MeshData data{.owner = block.Memory,
                .points = block.Points,
                .indices = Indices(count),
                .parts = {{.indexCount = count, .topology = Topology::Points}}};
  data.Check();
  return data;
}

}  // namespace

void PointBlocks::AddNewPoints(std::span<const CloudPoint> points) {
  while (!points.empty()) {
    // 100000 points added to an empty object give a block of 65535 and one of 34465, which the
    // next call goes on filling.
    if (blocks_.empty() || blocks_.back().Points.size() == PointMeshData::MAX_MESH_SIZE) StartBlock();
    std::span<CloudPoint>& block = blocks_.back().Points;
    const size_t count = std::min(points.size(), PointMeshData::MAX_MESH_SIZE - block.size());
    // The memory holds no CloudPoint objects yet, so they are constructed in place rather than
    // assigned.
    std::uninitialized_copy_n(points.data(), count, block.data() + block.size());
    block = {block.data(), block.size() + count};
    points = points.subspan(count);
  }
}

// Two blocks fill one huge page. In small pages, touching the memory takes longer than parsing the points.
void PointBlocks::StartBlock() {
  constexpr size_t kPairBytes = 2 << 20;
  // Holds while a point takes at most 16 bytes: 131070 * 16 = 2097120 of 2097152.
  static_assert(2 * PointMeshData::MAX_MESH_SIZE * sizeof(CloudPoint) <= kPairBytes);
  // Blocks 0 and 1 share memory, then 2 and 3. With three blocks present, the new one takes the
  // second half of the last one's memory.
  const bool isSecond = blocks_.size() % 2 == 1;
  const auto memory = isSecond ? blocks_.back().Memory : std::make_shared<MemoryBlock>(kPairBytes);
  CloudPoint* first =
      reinterpret_cast<CloudPoint*>(memory->Bytes().data()) + (isSecond ? PointMeshData::MAX_MESH_SIZE : 0);
  blocks_.push_back({memory, {first, 0}});
}

std::vector<MeshData> PointBlocks::TakeMeshData() {
  std::vector<MeshData> meshes(blocks_.size());
  // Each job writes its own element, so no lock is needed.
  ParallelFor(blocks_.size(), 1, [&](size_t i) { meshes[i] = MeshDataOf(blocks_[i]); });
  blocks_.clear();
  return meshes;
}

}  // namespace brindlow
