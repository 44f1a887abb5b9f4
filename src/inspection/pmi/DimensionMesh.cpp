/*
 * Turns one dimension's lines and filled blocks into a single mesh. Build passes the lines to a
 * Builder first and then each block; each step appends to the same vertex and index arrays and
 * closes its own part. Finish moves the arrays out, so a Builder serves for one mesh. Lines and
 * faces that cannot be drawn are counted and left out, and the rest is still built.
 */
#include "inspection/pmi/DimensionMesh.h"

#include "engine/math/IsFinite.h"

namespace brindlow {
namespace {

using engine::Color32;
using engine::Topology;
using engine::Vec3;

std::optional<Vec3> PointOf(const std::vector<float>& numbers) {
  // Numbers after the third are ignored.
  if (numbers.size() < 3) return std::nullopt;
  const Vec3 point(numbers[0], numbers[1], numbers[2]);
  return engine::IsFinite(point) ? std::optional(point) : std::nullopt;
}

Vec3 ToVec3(const PMIFsolVertices& vertex) {
  return {vertex.x, vertex.y, vertex.z};
}

Vec3 NormalOf(const PMIFsol& block, size_t vertex) {
  const Vec3 normal = vertex < block.Normals.size() ? ToVec3(block.Normals[vertex]) : Vec3(0);
  const float length = glm::length(normal);
  // A missing, zero or NaN normal becomes up, because dividing by its length would give no
  // direction.
  return std::isnormal(length) ? normal / length : engine::kUp;
}

Color32 ColourOf(const PMIDimLine& line) {
  const auto channel = [](int value) { return static_cast<uint8_t>(std::clamp(value, 0, 255)); };
  return {channel(line.ColR), channel(line.ColG), channel(line.ColB)};
}

Color32 ColourOf(const PMIFsol& block) {
  // The cast keeps the low eight bits, so 0xFF8000 gives 255, 128 and 0.
  const auto channel = [&](int shift) { return static_cast<uint8_t>(block.Colour >> shift); };
  return {channel(16), channel(8), channel(0)};
}

class Builder {
 public:
  void AddLines(const std::vector<PMIDimLine>& lines) {
    for (const PMIDimLine& line : lines) {
      const std::optional<Vec3> start = PointOf(line.StartPos), end = PointOf(line.EndPos);
      if (!start || !end) {
        ++skipped_;
        continue;
      }
      for (const Vec3 point : {*start, *end}) {
        indices_.push_back(static_cast<uint32_t>(vertices_.size()));
        AddVertex(point, engine::kUp, ColourOf(line));
      }
    }
    EndPart(Topology::Lines);
  }

  void AddBlock(const PMIFsol& block) {
    const size_t first = vertices_.size();
    for (size_t i = 0; i < block.Vertices.size(); ++i) {
      const Vec3 point = ToVec3(block.Vertices[i]);
      // A non-finite vertex still takes its slot, at the origin, so that the numbers in the faces
      // keep matching; isUsable rejects the faces that refer to it.
      AddVertex(engine::IsFinite(point) ? point : Vec3(0), NormalOf(block, i), ColourOf(block));
    }
    const auto isUsable = [&](int number) {
      return number >= 1 && std::cmp_less_equal(number, block.Vertices.size()) &&
             engine::IsFinite(ToVec3(block.Vertices[number - 1]));
    };
    for (const PMIFsolFaces& face : block.Faces) {
      const std::array corners{face.p1, face.p2, face.p3};
      if (!std::ranges::all_of(corners, isUsable)) {
        ++skipped_;
        continue;
      }
      // Faces count from 1 within their block: with 4 vertices already in the mesh, number 1
      // becomes index 4.
      for (const int number : corners) indices_.push_back(static_cast<uint32_t>(first + number - 1));
    }
    EndPart(Topology::Triangles);
  }

  DimensionMesh Finish() {
    DimensionMesh mesh{engine::MeshData::Take(std::move(vertices_), std::move(indices_), std::move(parts_)), skipped_};
    mesh.data.Check();
    return mesh;
  }

 private:
  void AddVertex(Vec3 position, Vec3 normal, Color32 colour) {
    vertices_.push_back({.position = position, .normal = engine::PackDirection(normal), .color = colour});
  }

  void EndPart(Topology topology) {
    // A part starts where the previous one ended: after two lines (first 0, count 4), a block with
    // one face gets first 4, count 3. A block without usable faces still adds a part, with count
    // 0.
    const uint32_t first = parts_.empty() ? 0 : parts_.back().firstIndex + parts_.back().indexCount;
    parts_.push_back({first, static_cast<uint32_t>(indices_.size()) - first, topology});
  }

  std::vector<engine::Vertex> vertices_;
  std::vector<uint32_t> indices_;
  std::vector<engine::MeshPart> parts_;
  size_t skipped_ = 0;
};

}  // namespace

DimensionMesh DimensionMesh::Build(const PMIDimension& dimension) {
  Builder builder;
  builder.AddLines(dimension.DimensionLines);
  for (const PMIFsol& block : dimension.Fsols) builder.AddBlock(block);
  return builder.Finish();
}

}  // namespace brindlow
