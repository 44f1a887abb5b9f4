#include "model/file/MeshDecoder.h"

#include "engine/core/Tasks.h"
#include "model/file/MemoryBlock.h"

namespace brindlow {
namespace {

using engine::Vec2;
using engine::Vec3;
using engine::Vertex;

// Small enough that cancelling is answered at once, large enough to cost nothing.
constexpr uint32_t kPieceLength = 64 * 1024;

// A run of a record's vertices or indices.
struct Piece {
  uint32_t record;
  uint32_t first;
  uint32_t count;
  bool isIndices;
  bool isSound = true;
  engine::Bounds bounds;
};

struct Target {
  Vertex* vertices;
  uint32_t* indices;
};

template <class T>
T Load(const std::byte* array, size_t index) {
  T value;
  std::memcpy(&value, array + index * sizeof(T), sizeof(T));
  return value;
}

bool IsFinite(Vec3 v) {
  return std::isfinite(v.x) && std::isfinite(v.y) && std::isfinite(v.z);
}

engine::PackedDirection LoadNormal(const std::byte* normals, size_t index) {
  auto normal = Load<Vec3>(normals, index);
  float squared = glm::dot(normal, normal);
  if (!(squared > 1e-10f && squared < std::numeric_limits<float>::infinity())) return engine::PackDirection(Vec3(0));
  return engine::PackDirection(std::abs(squared - 1) < 1e-4f ? normal : normal / std::sqrt(squared));
}

Vec2 LoadTexture(const std::byte* textures, size_t index) {
  auto uv = Load<Vec2>(textures, index);
  return std::isfinite(uv.x) && std::isfinite(uv.y) ? uv : Vec2(0);
}

engine::Color32 LoadColour(const std::byte* colours, size_t index) {
  auto colour = Load<engine::Vec4>(colours, index);
  auto toByte = [](float value) {  // rounds halves to even; what is no number becomes 0
    return static_cast<uint8_t>(std::nearbyint(value > 0 ? std::min(value, 1.0f) * 255 : 0.0f));
  };
  return {toByte(colour.r), toByte(colour.g), toByte(colour.b), toByte(colour.a)};
}

void DecodeVertices(const MeshRecord& record, float scale, Vertex* target, Piece& piece) {
  for (uint32_t i = piece.first; i < piece.first + piece.count; i++) {
    Vertex vertex;
    vertex.position = Load<Vec3>(record.positions, i) * scale;
    piece.isSound &= IsFinite(vertex.position);
    piece.bounds.Grow(vertex.position);
    if (record.normals) vertex.normal = LoadNormal(record.normals, i);
    if (record.textures) vertex.uv = LoadTexture(record.textures, i);
    if (record.colours) vertex.color = LoadColour(record.colours, i);
    target[i] = vertex;
  }
}

// Points have an index each.
void DecodeIndices(const MeshRecord& record, uint32_t* target, Piece& piece) {
  if (!record.indices) {
    for (uint32_t i = piece.first; i < piece.first + piece.count; i++) target[i] = i;
    return;
  }
  std::memcpy(target + piece.first, record.indices + size_t{piece.first} * sizeof(uint32_t),
              piece.count * sizeof(uint32_t));
  uint32_t largest = 0;
  for (uint32_t i = piece.first; i < piece.first + piece.count; i++) largest = std::max(largest, target[i]);
  piece.isSound = largest < record.vertexCount;
}

uint32_t IndexCount(const MeshRecord& record) {
  return record.indices ? record.indexCount : record.vertexCount;
}

size_t FileSize(const MeshRecord& record, const Piece& piece) {
  if (piece.isIndices) return record.indices ? piece.count * sizeof(uint32_t) : 0;
  size_t vertex = sizeof(Vec3) + (record.normals ? sizeof(Vec3) : 0) + (record.textures ? sizeof(Vec2) : 0) +
                  (record.colours ? sizeof(engine::Vec4) : 0);
  return piece.count * vertex;
}

// Gives each mesh its part of a new block: all vertices first, then all indices.
std::vector<Target> PlaceArrays(const std::vector<MeshRecord>& records) {
  size_t vertexCount = 0, indexCount = 0;
  for (auto& record : records) {
    vertexCount += record.vertexCount;
    indexCount += IndexCount(record);
  }
  auto block = std::make_shared<MemoryBlock>(vertexCount * sizeof(Vertex) + indexCount * sizeof(uint32_t));
  Target next{reinterpret_cast<Vertex*>(block->Bytes().data()), nullptr};
  next.indices = reinterpret_cast<uint32_t*>(next.vertices + vertexCount);

  std::vector<Target> targets;
  targets.reserve(records.size());
  for (auto& record : records) {
    targets.push_back(next);
    engine::MeshData& data = record.mesh->data;
    data.owner = block;
    data.vertices = {next.vertices, record.vertexCount};
    data.indices = {next.indices, IndexCount(record)};
    data.parts = {{0, IndexCount(record), record.indices ? engine::Topology::Triangles : engine::Topology::Points}};
    next.vertices += record.vertexCount;
    next.indices += IndexCount(record);
  }
  return targets;
}

std::vector<Piece> CutIntoPieces(const std::vector<MeshRecord>& records) {
  std::vector<Piece> pieces;
  pieces.reserve(records.size() * 2);
  auto cut = [&](uint32_t record, uint32_t count, bool isIndices) {
    for (uint32_t first = 0; first < count; first += std::min(kPieceLength, count - first)) {
      pieces.push_back({record, first, std::min(kPieceLength, count - first), isIndices});
    }
  };
  for (uint32_t i = 0; i < records.size(); i++) {
    cut(i, records[i].vertexCount, false);
    cut(i, IndexCount(records[i]), true);
  }
  return pieces;
}

void TakeOver(const Piece& piece, ModelObject& mesh) {
  if (!piece.isSound) {
    const char* fault = piece.isIndices ? "an index beyond its vertices" : "positions that are not finite numbers";
    throw std::runtime_error(fmt::format("The mesh '{}' has {}", mesh.name, fault));
  }
  mesh.data.bounds.Grow(piece.bounds);
}

}  // namespace

void DecodeMeshes(std::vector<MeshRecord>& records, float scale, const std::stop_token& cancel,
                  ReadProgress& progress) {
  std::vector<Target> targets = PlaceArrays(records);
  std::vector<Piece> pieces = CutIntoPieces(records);
  engine::ParallelFor(pieces.size(), 16, [&](size_t i) {
    if (cancel.stop_requested()) return;
    Piece& piece = pieces[i];
    const MeshRecord& record = records[piece.record];
    if (piece.isIndices) {
      DecodeIndices(record, targets[piece.record].indices, piece);
    } else {
      DecodeVertices(record, scale, targets[piece.record].vertices, piece);
    }
    progress.Add(FileSize(record, piece));
  });
  if (cancel.stop_requested()) throw engine::Cancelled();
  for (const Piece& piece : pieces) TakeOver(piece, *records[piece.record].mesh);
  for (MeshRecord& record : records) {
    if (record.vertexCount == 0) record.mesh->data.bounds = {Vec3(0), Vec3(0)};
    record.mesh->data.checked = true;
  }
}

}  // namespace brindlow
