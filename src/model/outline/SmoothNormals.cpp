/*
 * Averages normals by sorting indices instead of the vertices: equal positions become neighbours,
 * each such run is summed, and its mean is written back through the indices. The result therefore
 * has the order of the input.
 */
#include "model/outline/SmoothNormals.h"

#include <numeric>

#include "engine/math/Math.h"

namespace brindlow {

using engine::Vec3;
using engine::Vertex;

std::vector<engine::PackedDirection> SmoothNormals(std::span<const Vertex> vertices) {
  std::vector<uint32_t> order(vertices.size());  // vertices of one place side by side
  std::iota(order.begin(), order.end(), 0);
  const auto place = [&](uint32_t i) {
    const Vec3& position = vertices[i].position;
    return std::tie(position.x, position.y, position.z);
  };
  std::sort(order.begin(), order.end(), [&](uint32_t a, uint32_t b) { return place(a) < place(b); });

  std::vector<engine::PackedDirection> normals(vertices.size());
  for (size_t first = 0, end = 0; first < order.size(); first = end) {
    Vec3 sum(0);
    // Positions must match exactly; the slightest difference makes two places.
    for (; end < order.size() && place(order[end]) == place(order[first]); ++end)
      sum += engine::UnpackDirection(vertices[order[end]].normal);
    // At a cube's corner (1,0,0), (0,1,0) and (0,0,1) add up to (1,1,1), which gives about (0.58,
    // 0.58, 0.58) for all three vertices.
    const engine::PackedDirection mean = engine::PackDirection(engine::Normalized(sum));
    for (size_t i = first; i < end; ++i) normals[order[i]] = mean;
  }
  return normals;
}

}  // namespace brindlow
