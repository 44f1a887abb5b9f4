/*
 * Builds one tile of the navigation mesh with Recast. The triangles of its chunks are drawn into a
 * field of voxels, columns outside the volume lose their walkable mark, and TraceFloor turns the
 * remaining floor into regions, outlines, polygons and at last triangles with height detail. The
 * field is wider than the tile by a border on each side, which Recast leaves out of the regions,
 * so that neighbours see the same geometry along their common edge. A step that fails costs this
 * tile alone.
 */
#include "engine/navigation/NavMeshTile.h"

#include <recastnavigation/Recast.h>

#include "engine/core/Log.h"
#include "engine/core/Tasks.h"

namespace engine {
namespace {

constexpr float kVoxelHeight = 0.01f;  // fine, because people stand on the mesh
constexpr float kMostHeightVoxels = RC_SPAN_MAX_HEIGHT - 8;
constexpr float kMostClearanceVoxels = 250;  // Recast keeps the free height above a floor in a byte
constexpr int kMergedRegionVoxels = 400;
constexpr float kOutlineErrorVoxels = 1.3f;
constexpr float kDetailSpacingVoxels = 16;
constexpr int kCornersPerPolygon = 6;

template <class T>
std::unique_ptr<T, void (*)(T*)> Own(T* allocated, void (*release)(T*)) {
  if (!allocated) throw std::bad_alloc();
  return {allocated, release};
}

// Rounds up, but forgives a thousandth of a voxel: 3.0002 gives 3, and 3.2 gives 4.
int Voxels(float length, float voxelSize) {
  return static_cast<int>(std::ceil(length / voxelSize - 1e-3f));
}

rcConfig Configure(const NavMeshTile& tile, const NavMeshSettings& settings) {
  Bounds geometry;
  for (const NavMeshChunk* chunk : tile.chunks) geometry.Grow(chunk->bounds);
  const float bottom = std::max(geometry.min.y, tile.volume.min.y), top = std::min(geometry.max.y, tile.volume.max.y);

  rcConfig config{};
  config.cs = tile.voxelSize;
  // The largest of three needs: an agent of 3 m asks for 3 / 250 = 0.012 m, and geometry 100 m
  // high for 100 / 8183 = 0.0122 m, where 0.01 m would pass Recast's limits.
  config.ch = std::max({kVoxelHeight, settings.agentHeight / kMostClearanceVoxels, (top - bottom) / kMostHeightVoxels});
  config.walkableSlopeAngle = settings.agentSlope;
  config.walkableHeight = Voxels(settings.agentHeight, config.ch);
  config.walkableRadius = Voxels(settings.agentRadius, config.cs);
  // A slope becomes stairs of voxels, which even an agent that climbs nothing must take.
  const int slopeStep = Voxels(2 * config.cs * std::tan(glm::radians(settings.agentSlope)), config.ch) + 1;
  config.walkableClimb = std::max(static_cast<int>(settings.agentClimb / config.ch), slopeStep);
  config.minRegionArea = static_cast<int>(settings.minRegionArea / (config.cs * config.cs));
  config.borderSize = BorderVoxels(settings, config.cs);
  config.width = config.height = settings.tileSize + 2 * config.borderSize;

  const Vec2 low = tile.corner - static_cast<float>(config.borderSize) * config.cs;
  const Vec2 high = low + static_cast<float>(config.width) * config.cs;
  // Half a voxel of room below keeps a floor at the very bottom off the field's edge, where
  // rounding could lose it.
  const Vec3 min(low.x, bottom - config.ch / 2, low.y), max(high.x, top + config.ch, high.y);
  rcVcopy(config.bmin, &min.x);
  rcVcopy(config.bmax, &max.x);
  return config;
}

bool Rasterize(rcContext& context, const rcConfig& config, const NavMeshChunk& chunk, rcHeightfield& field) {
  const NavMeshSource& source = *chunk.source;
  const float front = glm::determinant(Mat3(source.toWorld)) < 0 ? -1.0f : 1.0f;  // mirrored parts
  const float leastUp = std::cos(glm::radians(config.walkableSlopeAngle));
  const auto corner = [&](size_t i) {
    return Vec3(source.toWorld * Vec4(source.vertices[chunk.indices[i]].position, 1));
  };
  for (size_t i = 0; i + 2 < chunk.indices.size(); i += 3) {
    const Vec3 a = corner(i), b = corner(i + 1), c = corner(i + 2);
    const Vec3 normal = glm::cross(b - a, c - a) * front;
    // Comparing with the length saves a division and makes triangles without area unwalkable, as 0
    // > 0 is false. Steep triangles are drawn too, since they still block the way.
    const unsigned char area = normal.y > leastUp * glm::length(normal) ? RC_WALKABLE_AREA : RC_NULL_AREA;
    if (!rcRasterizeTriangle(&context, &a.x, &b.x, &c.x, area, field, config.walkableClimb)) return false;
  }
  return true;
}

// Tiles at the rim reach beyond the volume.
void ClearOutside(const Bounds& volume, rcHeightfield& field) {
  for (int z = 0; z < field.height; ++z) {
    for (int x = 0; x < field.width; ++x) {
      const Vec2 centre = Vec2(field.bmin[0], field.bmin[2]) + (Vec2(x, z) + 0.5f) * field.cs;
      // Tested at the volume's lowest y, so that x and z alone decide. The voxels stay solid, and
      // the later erosion keeps the floor an agent's radius away from this rim.
      if (volume.Contains({centre.x, volume.min.y, centre.y})) continue;
      for (rcSpan* span = field.spans[z * field.width + x]; span; span = span->next) span->area = RC_NULL_AREA;
    }
  }
}

NavMeshTriangulation Triangulation(const rcPolyMeshDetail& detail) {
  NavMeshTriangulation mesh;
  for (int i = 0; i < detail.nverts; ++i)
    mesh.vertices.emplace_back(detail.verts[3 * i], detail.verts[3 * i + 1], detail.verts[3 * i + 2]);
  // Corners count from the polygon's own first vertex, and each triangle takes four entries, of
  // which the last holds flags.
  for (int polygon = 0; polygon < detail.nmeshes; ++polygon) {
    const unsigned* ranges = &detail.meshes[4 * polygon];  // first vertex, count, first triangle, count
    for (unsigned triangle = ranges[2]; triangle < ranges[2] + ranges[3]; ++triangle)
      for (int corner = 0; corner < 3; ++corner) mesh.indices.push_back(ranges[0] + detail.tris[4 * triangle + corner]);
  }
  return mesh;
}

// From the solid voxels to the triangles of the floor between them.
std::optional<NavMeshTriangulation> TraceFloor(rcContext& context, const rcConfig& config, rcHeightfield& field) {
  // The filters work on the solid field and must come before the compact one, which takes in
  // walkable spans only.
  rcFilterLedgeSpans(&context, config.walkableHeight, config.walkableClimb, field);
  rcFilterWalkableLowHeightSpans(&context, config.walkableHeight, field);
  const auto open = Own(rcAllocCompactHeightfield(), rcFreeCompactHeightfield);
  const auto outlines = Own(rcAllocContourSet(), rcFreeContourSet);
  const auto polygons = Own(rcAllocPolyMesh(), rcFreePolyMesh);
  const auto detail = Own(rcAllocPolyMeshDetail(), rcFreePolyMeshDetail);
  // Each step needs the results of those before it, and the first failure skips the rest.
  const bool hasOutlines =
      rcBuildCompactHeightfield(&context, config.walkableHeight, config.walkableClimb, field, *open) &&
      rcErodeWalkableArea(&context, config.walkableRadius, *open) && rcBuildDistanceField(&context, *open) &&
      rcBuildRegions(&context, *open, config.borderSize, config.minRegionArea, kMergedRegionVoxels) &&
      rcBuildContours(&context, *open, kOutlineErrorVoxels, 0, *outlines);
  if (!hasOutlines) return std::nullopt;
  // A tile without any floor is no failure, so it must not give the nullopt that ends in a
  // warning.
  if (outlines->nconts == 0) return NavMeshTriangulation();
  if (!rcBuildPolyMesh(&context, *outlines, kCornersPerPolygon, *polygons) ||
      !rcBuildPolyMeshDetail(&context, *polygons, *open, config.cs * kDetailSpacingVoxels, config.ch, *detail))
    return std::nullopt;
  return Triangulation(*detail);
}

}  // namespace

int BorderVoxels(const NavMeshSettings& settings, float voxelSize) {
  // Erosion also eats inwards from the field's edge, by the radius. The border takes up that loss
  // with 3 voxels to spare: a radius of 3 voxels gives 6.
  return Voxels(settings.agentRadius, voxelSize) + 3;
}

NavMeshTriangulation BuildNavMeshTile(const NavMeshTile& tile, const NavMeshSettings& settings,
                                      const std::stop_token& cancel) {
  const auto isCancelled = [&] { return cancel.stop_requested() || AreJobsEnding(); };
  if (isCancelled()) return {};
  const rcConfig config = Configure(tile, settings);
  rcContext context(false);
  const auto field = Own(rcAllocHeightfield(), rcFreeHeightField);
  bool isSound = rcCreateHeightfield(&context, *field, config.width, config.height, config.bmin, config.bmax, config.cs,
                                     config.ch);
  for (const NavMeshChunk* chunk : tile.chunks) {
    if (isCancelled()) return {};
    isSound = isSound && Rasterize(context, config, *chunk, *field);
  }
  if (isSound) {
    ClearOutside(tile.volume, *field);
    if (auto floor = TraceFloor(context, config, *field)) return std::move(*floor);
  }
  Log::Warning("[Navigation] The tile at x {}, z {} could not be built and is left out", tile.corner.x, tile.corner.y);
  return {};
}

}  // namespace engine
