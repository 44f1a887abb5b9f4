/*
 * Builds the vertices and triangles of plain solids in code. A shape function fills a local
 * Builder row by row, joins the rows with the builder's grid and disc helpers, and ends with its
 * finishing step, which hands the lists over as MeshData. Where the surface has a seam or a sharp
 * edge, vertices are repeated, because one place needs several normals or texture coordinates
 * there. The shared meshes are made on first request and then kept.
 */
#include "engine/render/MeshShapes.h"

#include <glm/gtc/constants.hpp>

namespace engine::shapes {

namespace {

constexpr float kTurn = glm::two_pi<float>();

// Collects one shape. Add returns the index that the triangles refer to, so vertices must be added
// before the faces that use them.
struct Builder {
  std::vector<Vertex> vertices;
  std::vector<uint32_t> indices;
  Color32 color;

  uint32_t Add(Vec3 position, Vec3 normal, Vec2 uv, Vec3 tangent = Vec3(0)) {
    // A zero tangent, the default, is stored as an empty PackedDirection instead of being packed
    // as a direction.
    vertices.push_back(
        {position, PackDirection(normal), tangent == Vec3(0) ? PackedDirection{} : PackDirection(tangent), uv, color});
    return static_cast<uint32_t>(vertices.size()) - 1;
  }
  // Clockwise from the front.
  void Triangle(uint32_t a, uint32_t b, uint32_t c) { indices.insert(indices.end(), {a, b, c}); }
  // Rows of vertices, row after row; `columns` faces in each, seen from the front columns grow to the
  // right and rows upwards.
  void Mesh(uint32_t first, int columns, int rows) {
    // A row of n faces has n + 1 vertices, so the vertex above is columns + 1 further on. With
    // columns = 2 and first = 0, the first face has a = 0 and b = 3, giving triangles 0, 3, 4 and
    // 0, 4, 1.
    for (int row = 0; row < rows; ++row) {
      for (int column = 0; column < columns; ++column) {
        const uint32_t a = first + row * (columns + 1) + column, b = a + columns + 1;
        Triangle(a, b, b + 1);
        Triangle(a, b + 1, a + 1);
      }
    }
  }
  // `facing` is 1 for a disc seen from above and -1 for one seen from below. It sets the normal
  // and also turns the winding round, so that the front is on the named side.
  void Disc(float radius, float y, float facing, int segments) {
    const uint32_t centre = Add({0, y, 0}, {0, facing, 0}, Vec2(0.5f), kRight);
    for (int i = 0; i <= segments; ++i) {
      const float angle = kTurn * i / segments;
      const Vec3 edge(std::sin(angle), 0, std::cos(angle));
      const uint32_t corner =
          Add(edge * radius + Vec3(0, y, 0), {0, facing, 0}, Vec2(edge.x, edge.z) * 0.5f + 0.5f, kRight);
      // The first rim vertex has no predecessor to form a triangle with. The last one repeats its
      // place, which closes the circle: 32 segments give 34 vertices and 32 triangles.
      if (i == 0) continue;
      facing > 0 ? Triangle(centre, corner - 1, corner) : Triangle(centre, corner, corner - 1);
    }
  }
  // Moves both lists out, so this is the last call on a builder.
  MeshData Finish() {
    MeshData data = MeshData::Take(std::move(vertices), std::move(indices));
    data.Check();
    return data;
  }
};

}  // namespace

MeshData Box(Vec3 size, Color32 color) {
  Builder box{.color = color};
  const Vec3 normals[] = {{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}};
  for (Vec3 normal : normals) {
    // Seen from outside: `right` to the right and `up` upwards.
    const Vec3 up = normal.y != 0 ? kForward * normal.y : kUp;
    const Vec3 right = glm::cross(normal, up);
    // Each side gets four vertices of its own, 24 in all, because the three sides that meet at a
    // corner have different normals.
    const auto first = static_cast<uint32_t>(box.vertices.size());
    for (int row = 0; row < 2; ++row)
      for (int column = 0; column < 2; ++column)
        box.Add((normal + right * (column * 2.0f - 1) + up * (row * 2.0f - 1)) * size * 0.5f, normal, {column, row},
                right);
    box.Mesh(first, 1, 1);
  }
  return box.Finish();
}

MeshData Sphere(float radius, int segments) {
  Builder sphere;
  // Half as many rows as segments keeps the faces about square at the equator, and fewer than two
  // would leave no ring between the poles. The default 32 segments give 16 rows.
  const int rows = std::max(segments / 2, 2);
  for (int row = 0; row <= rows; ++row) {
    const float height = glm::pi<float>() * row / rows;
    for (int column = 0; column <= segments; ++column) {
      // Negative, so that columns grow to the right seen from outside, as the grid's winding
      // needs. Row 0 is the lower pole, where -cos(0) is -1.
      const float angle = -kTurn * column / segments;
      const Vec3 normal(std::sin(height) * std::sin(angle), -std::cos(height), std::sin(height) * std::cos(angle));
      sphere.Add(normal * radius, normal, {static_cast<float>(column) / segments, static_cast<float>(row) / rows},
                 {-std::cos(angle), 0, std::sin(angle)});
    }
  }
  sphere.Mesh(0, segments, rows);
  return sphere.Finish();
}

namespace {

MeshData Turned(float bottom, float top, float height, int segments) {
  Builder shape;
  // The side normal, outwards and upwards, at right angles to the slope. A cone of radius 0.5 and
  // height 1 gives (1, 0.5), about (0.89, 0.45) at unit length; a cylinder gives (1, 0).
  const Vec2 slope = glm::normalize(Vec2(height, bottom - top));
  for (int row = 0; row < 2; ++row) {
    for (int column = 0; column <= segments; ++column) {
      const float angle = -kTurn * column / segments;
      const Vec3 out(std::sin(angle), 0, std::cos(angle));
      shape.Add(out * (row ? top : bottom) + Vec3(0, (row - 0.5f) * height, 0), out * slope.x + kUp * slope.y,
                {static_cast<float>(column) / segments, row}, {-std::cos(angle), 0, std::sin(angle)});
    }
  }
  shape.Mesh(0, segments, 1);
  shape.Disc(bottom, -height / 2, -1, segments);
  // A cone has no upper disc. Its top row still holds one vertex per column, all at the point, so
  // that each keeps the normal of its own direction.
  if (top > 0) shape.Disc(top, height / 2, 1, segments);
  return shape.Finish();
}

}  // namespace

MeshData Cylinder(float radius, float height, int segments) {
  return Turned(radius, radius, height, segments);
}
MeshData Cone(float radius, float height, int segments) {
  return Turned(radius, 0, height, segments);
}

MeshData Torus(float radius, float tubeRadius, int segments, int sides) {
  Builder torus;
  // Rows run around the tube, starting at its outer edge and going up first; columns run around
  // the ring. Both repeat their first place at the end, for texture coordinates that reach 1.
  for (int row = 0; row <= sides; ++row) {
    const float around = kTurn * row / sides;
    for (int column = 0; column <= segments; ++column) {
      const float angle = -kTurn * column / segments;
      const Vec3 out(std::sin(angle), 0, std::cos(angle));
      const Vec3 normal = out * std::cos(around) + kUp * std::sin(around);
      torus.Add(out * radius + normal * tubeRadius, normal,
                {static_cast<float>(column) / segments, static_cast<float>(row) / sides},
                {-std::cos(angle), 0, std::sin(angle)});
    }
  }
  torus.Mesh(0, segments, sides);
  return torus.Finish();
}

MeshData Quad(Vec2 size) {
  Builder quad;
  for (int row = 0; row < 2; ++row)
    for (int column = 0; column < 2; ++column)
      quad.Add({(column - 0.5f) * size.x, (row - 0.5f) * size.y, 0}, {0, 0, -1}, {column, row}, kRight);
  quad.Mesh(0, 1, 1);
  return quad.Finish();
}

MeshData Floor(Vec2 size, int cells) {
  Builder floor;
  // At least one cell, since the count divides below.
  cells = std::max(cells, 1);
  for (int row = 0; row <= cells; ++row) {
    for (int column = 0; column <= cells; ++column) {
      // Runs from 0 to 1 over the whole floor and serves as the texture coordinate too, so more
      // cells do not repeat the picture.
      const Vec2 place = Vec2(column, row) / static_cast<float>(cells);
      floor.Add({(place.x - 0.5f) * size.x, 0, (place.y - 0.5f) * size.y}, kUp, place, kRight);
    }
  }
  floor.Mesh(0, cells, cells);
  return floor.Finish();
}

MeshData Tube(std::span<const Vec3> points, float radius, int sides, Color32 color) {
  Builder tube{.color = color};
  std::vector<Vec3> path;
  for (Vec3 point : points)
    if (path.empty() || glm::distance(path.back(), point) > 1e-6f) path.push_back(point);
  // Points that nearly coincide with the one before were dropped above, because no direction can
  // be taken between them. With fewer than two left there is no tube, and the lists stay empty.
  if (path.size() < 2) return tube.Finish();

  // The mean direction of the two segments that meet at a point, or the only one at an end. Where
  // the path turns straight back the two cancel out, and the segment before is used.
  const auto directionAt = [&](size_t i) {
    const Vec3 before = i > 0 ? glm::normalize(path[i] - path[i - 1]) : Vec3(0);
    const Vec3 after = i + 1 < path.size() ? glm::normalize(path[i + 1] - path[i]) : Vec3(0);
    const Vec3 sum = before + after;
    return glm::length(sum) > 1e-4f ? glm::normalize(sum) : (i > 0 ? before : after);
  };
  Vec3 along = directionAt(0);
  // Any direction across the path will do to start with. A nearly vertical path takes kRight,
  // since its cross product with kUp would be close to zero.
  Vec3 side = glm::normalize(glm::cross(along, std::abs(along.y) < 0.9f ? kUp : kRight));
  float length = 0;
  const auto addRing = [&](size_t i, float v) {
    // Wider where the path bends, so that the tube stays as thick as it is.
    const Vec3 segment = glm::normalize(i > 0 ? path[i] - path[i - 1] : path[1] - path[0]);
    // One over the cosine of half the bend: a right angle gives 1 / 0.71, about 1.41. The limit of
    // 2 is reached at bends of 120 degrees and keeps sharper ones from growing long spikes.
    const float bend = std::min(1 / std::max(glm::dot(segment, along), 0.35f), 2.0f);
    const Vec3 bendAxis = glm::cross(along, segment);
    const Vec3 across = glm::length(bendAxis) > 1e-4f ? glm::normalize(glm::cross(bendAxis, along)) : Vec3(0);
    for (int k = 0; k <= sides; ++k) {
      const float angle = kTurn * k / sides;
      const Vec3 normal = side * std::cos(angle) - glm::cross(along, side) * std::sin(angle);
      // Stretches the ring only in the plane of the bend; across that plane the radius stays the
      // same.
      const Vec3 offset = normal + across * glm::dot(normal, across) * (bend - 1);
      tube.Add(path[i] + offset * radius, normal, {static_cast<float>(k) / sides, v}, glm::cross(normal, along));
    }
  };
  for (size_t i = 0; i < path.size(); ++i) {
    const Vec3 next = directionAt(i);
    // Takes the previous ring's side and removes what points along the new direction. Carrying it
    // on like this, rather than choosing it afresh at each point, is what keeps the tube from
    // twisting.
    side = glm::normalize(side - next * glm::dot(side, next));
    along = next;
    if (i > 0) length += glm::distance(path[i], path[i - 1]);
    addRing(i, length);
  }
  tube.Mesh(0, sides, static_cast<int>(path.size()) - 1);
  for (const bool isEnd : {false, true}) {
    const size_t i = isEnd ? path.size() - 1 : 0;
    const Vec3 facing = directionAt(i) * (isEnd ? 1.0f : -1.0f);
    // Rings were added first and in order from index 0, so ring i starts here. The caps copy its
    // places into new vertices because their normals point along the path.
    const uint32_t ring = static_cast<uint32_t>(i) * (sides + 1);
    const uint32_t centre = tube.Add(path[i], facing, Vec2(0.5f));
    for (int k = 0; k <= sides; ++k) {
      const uint32_t corner = tube.Add(Vec3(tube.vertices[ring + k].position), facing, Vec2(0.5f));
      if (k > 0) isEnd ? tube.Triangle(centre, corner, corner - 1) : tube.Triangle(centre, corner - 1, corner);
    }
  }
  return tube.Finish();
}

namespace {
std::shared_ptr<engine::Mesh> Named(const char* name, MeshData data) {
  return std::make_shared<engine::Mesh>(name, std::move(data));
}
}  // namespace

const std::shared_ptr<engine::Mesh>& SharedBox() {
  // Made by the first call and held until the program ends; the language lets only one thread make
  // it.
  static const auto mesh = Named("Box", Box());
  return mesh;
}
const std::shared_ptr<engine::Mesh>& SharedSphere() {
  static const auto mesh = Named("Sphere", Sphere());
  return mesh;
}
const std::shared_ptr<engine::Mesh>& SharedQuad() {
  static const auto mesh = Named("Quad", Quad());
  return mesh;
}

std::optional<MeshData> ByName(std::string_view name) {
  // Lambdas, because a plain function pointer would lose the default arguments.
  static const std::map<std::string_view, MeshData (*)()> kShapes{
      {"Box", [] { return Box(); }},     {"Sphere", [] { return Sphere(); }}, {"Cylinder", [] { return Cylinder(); }},
      {"Cone", [] { return Cone(); }},   {"Torus", [] { return Torus(); }},   {"Quad", [] { return Quad(); }},
      {"Floor", [] { return Floor(); }},
  };
  const auto shape = kShapes.find(name);
  return shape == kShapes.end() ? std::nullopt : std::optional(shape->second());
}

}  // namespace engine::shapes
