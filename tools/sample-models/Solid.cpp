/*
 * Builds triangle meshes by moving an outline along z (Extrude), turning a profile round z (Lathe)
 * or following a path (Tube); boxes, screws and beams are put together from these. A Solid holds
 * positions, normals and texture coordinates side by side, one of each per vertex, and indices in
 * threes. Where an edge should look sharp, the same place is added again with another normal.
 * Triangles run counter-clockwise seen from outside, which relies on lines whose outward side is
 * on the right.
 */
#include "Solid.h"

namespace samples {
namespace {

const float kCrease = std::cos(glm::radians(30.0f));

// To the right of v, which is outwards on a counter-clockwise line: the bottom edge (1, 0) gives
// (0, -1).
Vec2 Perpendicular(Vec2 v) {
  return {v.y, -v.x};
}
Vec2 UnitOrZero(Vec2 v) {
  return glm::length(v) > 1e-9f ? glm::normalize(v) : Vec2(0);
}

// The outward normals of a line's edges at their start and end: smooth across small corners.
struct EdgeNormals {
  Vec2 start, end;
};

std::vector<EdgeNormals> NormalsOf(const Line& line, bool isClosed) {
  size_t edges = isClosed ? line.size() : line.size() - 1;
  std::vector<Vec2> flat(edges);
  for (size_t i = 0; i < edges; i++) flat[i] = UnitOrZero(Perpendicular(line[(i + 1) % line.size()] - line[i]));
  // The edge's own normal, averaged with its neighbour's if the corner is slight. A circle of 24
  // steps turns by 15 degrees and looks round, a hexagon by 60 and stays faceted. The ends of an
  // open line have no neighbour.
  auto blend = [&](size_t edge, ptrdiff_t step) {
    ptrdiff_t next = static_cast<ptrdiff_t>(edge) + step;
    auto count = static_cast<ptrdiff_t>(edges);
    if (!isClosed && (next < 0 || next >= count)) return flat[edge];
    Vec2 other = flat[static_cast<size_t>((next + count) % count)];
    return glm::dot(flat[edge], other) > kCrease ? glm::normalize(flat[edge] + other) : flat[edge];
  };
  std::vector<EdgeNormals> normals(edges);
  for (size_t i = 0; i < edges; i++) normals[i] = {blend(i, -1), blend(i, 1)};
  return normals;
}

// The closed line moved inwards, that is against its outward normals.
Line Inset(const Line& line, float distance) {
  Line moved(line.size());
  for (size_t i = 0; i < line.size(); i++) {
    Vec2 before = UnitOrZero(Perpendicular(line[i] - line[(i + line.size() - 1) % line.size()]));
    Vec2 after = UnitOrZero(Perpendicular(line[(i + 1) % line.size()] - line[i]));
    // Moves both edges by the distance: at a right angle the corner shifts by it along both axes.
    // The floor of 0.3 keeps very sharp corners from shooting far off. Holes run clockwise, so
    // they grow.
    moved[i] = line[i] - (before + after) * (distance / std::max(0.3f, 1 + glm::dot(before, after)));
  }
  return moved;
}

// A ring of an extruded shape: its outline moved inwards, and how far its normals lean from the side
// towards the end faces.
struct Section {
  float z;
  float inset;
  float lean;  // -1: faces down, 0: sideways, 1: up
};

std::vector<Section> SectionsOf(float depth, Edge edge, int middleSteps) {
  std::vector<Section> lower;
  // A bevel: both rings share the slanted normal. A bevel of 0.002 on a depth of 0.02 gives rings
  // at 0, 0.002, 0.002, 0.018, 0.018 and 0.02, doubled where the normal jumps.
  if (edge.size > 0 && edge.steps == 1) {
    lower = {{0, edge.size, -0.5f}, {edge.size, 0, -0.5f}};
  } else if (edge.size > 0) {
    for (int i = 0; i <= edge.steps; i++) {
      float angle = kPi / 2 * static_cast<float>(i) / static_cast<float>(edge.steps);
      lower.push_back({edge.size * (1 - std::cos(angle)), edge.size * (1 - std::sin(angle)), angle / (kPi / 2) - 1});
    }
  }
  std::vector<Section> sections = lower;
  if (edge.size == 0 || edge.steps == 1) sections.push_back({edge.size, 0, 0});
  for (int i = 1; i < middleSteps; i++) {
    float part = static_cast<float>(i) / static_cast<float>(middleSteps);
    sections.push_back({edge.size + (depth - 2 * edge.size) * part, 0, 0});
  }
  if (edge.size == 0 || edge.steps == 1) sections.push_back({depth - edge.size, 0, 0});
  for (auto section = lower.rbegin(); section != lower.rend(); ++section) {
    sections.push_back({depth - section->z, section->inset, -section->lean});
  }
  return sections;
}

Vec2 Rotated(Vec2 v, float angle) {
  return {v.x * std::cos(angle) - v.y * std::sin(angle), v.x * std::sin(angle) + v.y * std::cos(angle)};
}

}  // namespace

uint32_t Solid::Add(Vec3 position, Vec3 normal, Vec2 texture) {
  positions_.push_back(position);
  normals_.push_back(normal);
  textures_.push_back(texture);
  return static_cast<uint32_t>(positions_.size() - 1);
}

void Solid::AddTriangle(uint32_t a, uint32_t b, uint32_t c) {
  Vec3 area = glm::cross(positions_[b] - positions_[a], positions_[c] - positions_[a]);
  // Leaves out triangles without area, which lets callers pass quads that collapse, as at the
  // poles of a lathe or between doubled rings.
  if (glm::dot(area, area) > 1e-20f) indices_.insert(indices_.end(), {a, b, c});
}

void Solid::AddQuad(uint32_t a, uint32_t b, uint32_t c, uint32_t d) {
  AddTriangle(a, b, c);
  AddTriangle(a, c, d);
}

Solid& Solid::operator+=(const Solid& other) {
  auto first = static_cast<uint32_t>(positions_.size());
  positions_.insert(positions_.end(), other.positions_.begin(), other.positions_.end());
  normals_.insert(normals_.end(), other.normals_.begin(), other.normals_.end());
  textures_.insert(textures_.end(), other.textures_.begin(), other.textures_.end());
  for (uint32_t index : other.indices_) indices_.push_back(first + index);
  return *this;
}

Solid Solid::Moved(Vec3 by) const {
  Solid moved = *this;
  for (Vec3& position : moved.positions_) position += by;
  return moved;
}

// About the origin, so a solid moved first swings round with the turn; the order of Moved and
// Turned matters.
Solid Solid::Turned(Vec3 axis, float degrees) const {
  Quat rotation = glm::angleAxis(glm::radians(degrees), glm::normalize(axis));
  Solid turned = *this;
  for (Vec3& position : turned.positions_) position = rotation * position;
  for (Vec3& normal : turned.normals_) normal = rotation * normal;
  return turned;
}

// The plane goes through the origin and its normal must have length 1. Mirroring turns the
// triangles' direction round, so two corners are swapped to make them face outwards again.
Solid Solid::Mirrored(Vec3 normal) const {
  Solid mirrored = *this;
  for (Vec3& position : mirrored.positions_) position = glm::reflect(position, normal);
  for (Vec3& direction : mirrored.normals_) direction = glm::reflect(direction, normal);
  for (size_t i = 0; i < mirrored.indices_.size(); i += 3) std::swap(mirrored.indices_[i], mirrored.indices_[i + 1]);
  return mirrored;
}

MeshDescription Solid::ToMesh(std::string name, std::string material, bool withTextures) const {
  MeshDescription mesh{std::move(name), std::move(material), positions_, normals_};
  if (withTextures) mesh.textures = textures_;
  mesh.indices = indices_;
  return mesh;
}

Solid Upright(const Solid& alongZ) {
  return alongZ.Turned(kAxisX, -90);
}

Solid Extrude(const Outline& outline, float depth, Edge edge, float twistDegrees) {
  Triangulation area = Triangulate(outline);
  // A ring about every 3 degrees, as straight quads can't follow a twist: 45 degrees give 15
  // steps.
  int steps = twistDegrees == 0 ? 1 : std::max(4, static_cast<int>(std::abs(twistDegrees) / 3));
  std::vector<Section> sections = SectionsOf(depth, edge, steps);
  auto twistAt = [&](float z) { return glm::radians(twistDegrees) * z / depth; };

  Solid solid;
  for (const Line& line : area.lines) {
    std::vector<EdgeNormals> normals = NormalsOf(line, true);
    uint32_t before = 0;
    for (size_t s = 0; s < sections.size(); s++) {
      const Section& section = sections[s];
      Line ring = section.inset > 0 ? Inset(line, section.inset) : line;
      // Cosine and sine keep the normal's length at 1: a lean of -0.5 gives 0.71 sideways and
      // -0.71 up.
      float twist = twistAt(section.z), side = std::cos(section.lean * kPi / 2), up = std::sin(section.lean * kPi / 2);
      uint32_t first = 0;
      for (size_t i = 0; i < line.size(); i++) {
        auto add = [&](Vec2 point, Vec2 normal) {
          return solid.Add({Rotated(point, twist), section.z}, {Rotated(normal, twist) * side, up});
        };
        // An edge has two vertices of its own, so a ring has twice as many as the line has points:
        // edge i starts at 2 * i and the next number is its end.
        uint32_t start = add(ring[i], normals[i].start);
        add(ring[(i + 1) % ring.size()], normals[i].end);
        if (i == 0) first = start;
      }
      for (uint32_t i = 0; s > 0 && i < 2 * line.size(); i += 2) {
        solid.AddQuad(before + i, before + i + 1, first + i + 1, first + i);
      }
      before = first;
    }
  }

  for (bool isTop : {false, true}) {
    float z = isTop ? depth : 0, twist = twistAt(z);
    uint32_t first = 0;
    bool isFirst = true;
    for (const Line& line : area.lines) {
      // The end faces have their own vertices for their flat normals, in the order of area.lines,
      // since the triangulation's indices count through those. The same inset as the outermost
      // ring closes the seam.
      for (Vec2 point : edge.size > 0 ? Inset(line, edge.size) : line) {
        uint32_t index = solid.Add({Rotated(point, twist), z}, {0, 0, isTop ? 1 : -1}, point);
        if (std::exchange(isFirst, false)) first = index;
      }
    }
    for (size_t i = 0; i < area.indices.size(); i += 3) {
      uint32_t a = first + area.indices[i], b = first + area.indices[i + 1], c = first + area.indices[i + 2];
      isTop ? solid.AddTriangle(a, b, c) : solid.AddTriangle(a, c, b);
    }
  }
  return solid;
}

// x of the line is the distance from the axis, y the height. The line has to run from bottom to
// top with the axis on its left for the normals to point outwards.
Solid Lathe(const Line& line, int segments) {
  float largest = 0;
  for (Vec2 point : line) largest = std::max(largest, point.x);
  if (segments == 0) segments = static_cast<int>(glm::clamp(24 + largest * 160, 24.0f, 96.0f));
  std::vector<EdgeNormals> normals = NormalsOf(line, false);
  Solid solid;
  for (size_t i = 0; i + 1 < line.size(); i++) {
    uint32_t before = 0;
    for (int s = 0; s <= segments; s++) {
      // s % segments makes the last column use angle 0 itself, so the seam closes without a
      // rounding gap.
      float angle = 2 * kPi * static_cast<float>(s % segments) / static_cast<float>(segments);
      Vec2 around(std::cos(angle), std::sin(angle));
      uint32_t low = solid.Add({around * line[i].x, line[i].y}, {around * normals[i].start.x, normals[i].start.y});
      solid.Add({around * line[i + 1].x, line[i + 1].y}, {around * normals[i].end.x, normals[i].end.y});
      if (s > 0) solid.AddQuad(before, low, low + 1, before + 1);
      before = low;
    }
  }
  return solid;
}

Solid Tube(const std::vector<Vec3>& path, float radius, float bendRadius, int segments) {
  std::vector<Vec3> points;
  for (size_t i = 0; i < path.size(); i++) {
    if (i == 0 || i + 1 == path.size() || bendRadius == 0) {
      points.push_back(path[i]);
      continue;
    }
    Vec3 in = glm::normalize(path[i - 1] - path[i]), out = glm::normalize(path[i + 1] - path[i]);
    for (int step = 0; step <= 8; step++) {  // a curve that leaves both legs smoothly
      float t = static_cast<float>(step) / 8;
      // A quadratic curve with the path's corner as its middle control point: it starts and ends
      // bendRadius away from the corner, so a leg between two bends must be at least twice that
      // long.
      points.push_back(path[i] + in * (bendRadius * (1 - t) * (1 - t)) + out * (bendRadius * t * t));
    }
  }

  Solid solid;
  Vec3 side(0);
  uint32_t before = 0;
  for (size_t i = 0; i < points.size(); i++) {
    Vec3 along = glm::normalize(points[std::min(i + 1, points.size() - 1)] - points[i == 0 ? 0 : i - 1]);
    // Starts from a direction that isn't nearly parallel to the tube, or the next line would have
    // nearly nothing left to normalise.
    if (i == 0) side = std::abs(along.y) < 0.9f ? engine::kUp : engine::kRight;
    // Carried on from the last ring and made square to the new direction, so that neighbouring
    // rings don't twist against each other.
    side = glm::normalize(side - along * glm::dot(side, along));
    Vec3 other = glm::cross(along, side);
    uint32_t first = 0;
    for (int s = 0; s <= segments; s++) {
      float angle = 2 * kPi * static_cast<float>(s) / static_cast<float>(segments);
      Vec3 normal = side * std::cos(angle) + other * std::sin(angle);
      uint32_t index = solid.Add(points[i] + normal * radius, normal);
      if (s == 0) first = index;
      if (i > 0 && s > 0)
        solid.AddQuad(before + static_cast<uint32_t>(s) - 1, before + static_cast<uint32_t>(s), index, index - 1);
    }
    before = first;
    if (i != 0 && i + 1 != points.size()) continue;
    Vec3 outward = i == 0 ? -along : along;
    uint32_t centre = solid.Add(points[i], outward), last = 0;
    for (int s = 0; s <= segments; s++) {
      float angle = 2 * kPi * static_cast<float>(s) / static_cast<float>(segments);
      uint32_t rim = solid.Add(points[i] + (side * std::cos(angle) + other * std::sin(angle)) * radius, outward);
      if (s > 0) i == 0 ? solid.AddTriangle(centre, rim, last) : solid.AddTriangle(centre, last, rim);
      last = rim;
    }
  }
  return solid;
}

Solid Box(Vec3 size, float bevel) {
  Vec2 half = Vec2(size) / 2.0f;
  Line line = Rectangle(-half, half);
  if (bevel > 0) {
    // Cuts the four edges along z; Extrude's own bevel does those round the two ends.
    line = {{-half.x + bevel, -half.y}, {half.x - bevel, -half.y}, {half.x, -half.y + bevel},
            {half.x, half.y - bevel},   {half.x - bevel, half.y},  {-half.x + bevel, half.y},
            {-half.x, half.y - bevel},  {-half.x, -half.y + bevel}};
  }
  return Extrude({line}, size.z, {bevel}).Moved({0, 0, -size.z / 2});
}

Solid BoxBetween(Vec3 a, Vec3 b, float bevel) {
  return Box(glm::abs(b - a), bevel).Moved((a + b) / 2.0f);
}

Solid Cylinder(float radius, float length, float bevel) {
  if (bevel == 0) return Lathe({{0, 0}, {radius, 0}, {radius, length}, {0, length}});
  return Lathe(
      {{0, 0}, {radius - bevel, 0}, {radius, bevel}, {radius, length - bevel}, {radius - bevel, length}, {0, length}});
}

Solid Ball(float radius, int segments) {
  Line half = Arc(Vec2(0), radius, -90, 90, segments / 2);
  // The cosine of 90 degrees doesn't come out as exactly zero, and would leave pinholes at the
  // poles.
  half.front().x = half.back().x = 0;
  return Lathe(half, segments);
}

Solid HexBolt(float diameter, float length) {
  float head = diameter * 0.65f, across = diameter * 1.6f, washer = diameter * 0.16f;
  // z = 0 is where the bolt sits: shank below, washer and head above. The washer's radius, 0.66 of
  // the width across the flats, is just more than the hexagon's corners at 0.577.
  Solid bolt = Cylinder(across * 0.66f, washer, washer * 0.2f);
  bolt += Extrude({RegularPolygon(across, 6)}, head, {diameter * 0.07f}).Moved({0, 0, washer});
  bolt += Cylinder(diameter / 2, length, diameter * 0.1f).Moved({0, 0, -length});
  return bolt;
}

Solid SocketScrew(float diameter, float length) {
  float radius = diameter * 0.75f, across = diameter * 0.8f, depth = diameter * 0.5f;
  Line socket = RegularPolygon(across, 6);
  Solid screw = Extrude({Circle(radius, {}, 24), {socket}}, diameter, {diameter * 0.08f});
  // The socket goes right through the head; this plug fills its lower half. Its radius of 0.6
  // across reaches past the hexagon's corners at 0.577, so no gaps stay.
  screw += Cylinder(across * 0.6f, diameter - depth);  // the socket's floor
  screw += Cylinder(diameter / 2, length, diameter * 0.1f).Moved({0, 0, -length});
  return screw;
}

Solid Beam(float height, float width, float length, float web, float flange) {
  // Half sizes, since the profile is centred on the axis; f is the height of the flange's inner
  // face.
  float x = width / 2, y = height / 2, w = web / 2, f = y - flange;
  return Extrude(
      {{{-x, -y}, {x, -y}, {x, -f}, {w, -f}, {w, f}, {x, f}, {x, y}, {-x, y}, {-x, f}, {-w, f}, {-w, -f}, {-x, -f}}},
      length);
}

}  // namespace samples
