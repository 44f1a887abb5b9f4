/*
 * Turns triangles placed in the world into one walkable mesh. The sources are cut into chunks,
 * those outside the volume are dropped, and the rest is shared out over a grid of square tiles,
 * which BuildNavMeshTile builds in parallel and Join puts together. Chunks point into the caller's
 * sources and tiles into the chunks, so neither list may change until the tiles are built.
 */
#include "engine/navigation/BuildNavMesh.h"

#include "engine/core/Tasks.h"
#include "engine/math/Math.h"
#include "engine/navigation/NavMeshTile.h"

namespace engine {
namespace {

// A multiple of 3, so no triangle is split: 7200 indices give runs of 3072, 3072 and 1056.
constexpr size_t kIndicesPerChunk = 3 * 1024;
constexpr float kMostTilesPerSide = 64;
constexpr float kFloorTolerance = 0.05f;  // a floor on the volume's bottom counts, whatever its rounding

// Large sources are cut into runs of triangles, so that a tile reads only those near it.
std::vector<NavMeshChunk> CutIntoChunks(std::span<const NavMeshSource> sources) {
  std::vector<NavMeshChunk> chunks;
  for (const NavMeshSource& source : sources)
    for (size_t first = 0; first < source.indices.size(); first += kIndicesPerChunk)
      chunks.push_back(
          {&source, source.indices.subspan(first, std::min(kIndicesPerChunk, source.indices.size() - first))});
  ParallelFor(chunks.size(), 64, [&](size_t i) {
    NavMeshChunk& chunk = chunks[i];
    const bool isWholeSource = chunk.indices.size() == chunk.source->indices.size();
    Bounds local = isWholeSource ? chunk.source->localBounds : Bounds();
    if (!isWholeSource)
      for (uint32_t index : chunk.indices) local.Grow(chunk.source->vertices[index].position);
    chunk.bounds = Transformed(local, chunk.source->toWorld);
  });
  return chunks;
}

// Squares of equal size over the ground that has geometry on it.
class TileGrid {
 public:
  TileGrid(const Bounds& area, const NavMeshSettings& settings) : area_(area) {
    const float tileVoxels = static_cast<float>(settings.tileSize);
    const float longestSide = std::max(area.Size().x, area.Size().z);
    // Voxels are a third of the radius wide until the ground is too long for 64 such tiles. With a
    // radius of 0.5 and tiles of 128 voxels that is at 8192 / 6 = 1365 m; ground 2000 m long gets
    // voxels of 2000 / 8192 = 0.244 m.
    voxelSize_ = std::max(settings.agentRadius / 3, longestSide / (kMostTilesPerSide * tileVoxels));
    tileWidth_ = voxelSize_ * tileVoxels;
    border_ = voxelSize_ * static_cast<float>(BorderVoxels(settings, voxelSize_));
    count_ = TileAt(area.max) + 1;
  }

  std::vector<NavMeshTile> Distribute(std::span<const NavMeshChunk> chunks) const {
    std::vector<NavMeshTile> tiles;
    for (int z = 0; z < count_.y; ++z)
      for (int x = 0; x < count_.x; ++x)
        tiles.push_back({.corner = Vec2(area_.min.x, area_.min.z) + Vec2(x, z) * tileWidth_,
                         .voxelSize = voxelSize_,
                         .volume = area_});
    for (const NavMeshChunk& chunk : chunks) {
      // A tile also reads the geometry just past its edge. With tiles 21.3 m wide and a border of
      // 1 m, a chunk from 20.5 to 21 m goes to tile 0 and, as 21 + 1 lies beyond 21.3, to tile 1.
      const Int2 first = TileAt(chunk.bounds.min - border_), last = TileAt(chunk.bounds.max + border_);
      for (int z = first.y; z <= last.y; ++z)
        for (int x = first.x; x <= last.x; ++x) tiles[z * count_.x + x].chunks.push_back(&chunk);
    }
    // This has to wait until here, as the index above needs the full grid.
    std::erase_if(tiles, [](const NavMeshTile& tile) { return tile.chunks.empty(); });
    return tiles;
  }

 private:
  Int2 TileAt(Vec3 point) const {
    // Clamped to the area, so chunks that reach beyond it still give valid tiles.
    const Vec3 offset = Closest(area_, point) - area_.min;
    return Int2(Vec2(offset.x, offset.z) / tileWidth_);
  }

  Bounds area_;
  float voxelSize_, tileWidth_, border_;
  Int2 count_;
};

NavMeshTriangulation Join(std::span<const NavMeshTriangulation> pieces) {
  NavMeshTriangulation whole;
  for (const NavMeshTriangulation& piece : pieces) {
    // A piece's indices count from its own first vertex: after 10 earlier vertices, index 2
    // becomes 12.
    const auto first = static_cast<uint32_t>(whole.vertices.size());
    whole.vertices.insert(whole.vertices.end(), piece.vertices.begin(), piece.vertices.end());
    for (uint32_t index : piece.indices) whole.indices.push_back(first + index);
  }
  return whole;
}

}  // namespace

void AppendNavMeshSources(std::vector<NavMeshSource>& sources, const Mesh& mesh, const Mat4& toWorld) {
  for (const MeshPart& part : mesh.Parts())
    if (part.topology == Topology::Triangles)
      sources.push_back({mesh.DataOwner(), mesh.Vertices(), mesh.Indices().subspan(part.firstIndex, part.indexCount),
                         mesh.LocalBounds(), toWorld});
}

NavMeshTriangulation BuildNavMesh(std::span<const NavMeshSource> sources, const Bounds& volume,
                                  const NavMeshSettings& settings, std::stop_token cancel) {
  assert(settings.agentRadius > 0 && settings.tileSize > 0);
  const Bounds reach{volume.min - kUp * kFloorTolerance, volume.max};
  std::vector<NavMeshChunk> chunks = CutIntoChunks(sources);
  // Bounds that are not finite would spoil the size of the whole grid.
  std::erase_if(chunks, [&](const NavMeshChunk& chunk) {
    return !std::isfinite(glm::length(chunk.bounds.Size())) || !chunk.bounds.Intersects(reach);
  });
  if (chunks.empty()) return {};

  Bounds geometry;
  for (const NavMeshChunk& chunk : chunks) geometry.Grow(chunk.bounds);
  const Bounds area{glm::max(geometry.min, reach.min), glm::min(geometry.max, reach.max)};
  const std::vector<NavMeshTile> tiles = TileGrid(area, settings).Distribute(chunks);
  // Each job writes to its own slot, so no lock is needed, and the result does not depend on which
  // tile ends first.
  std::vector<NavMeshTriangulation> pieces(tiles.size());
  ParallelFor(tiles.size(), 1, [&](size_t i) { pieces[i] = BuildNavMeshTile(tiles[i], settings, cancel); });
  return cancel.stop_requested() ? NavMeshTriangulation() : Join(pieces);
}

}  // namespace engine
