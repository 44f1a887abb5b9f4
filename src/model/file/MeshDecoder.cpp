/*
 * Fills the vertex and index arrays of meshes from a model file on several threads. DecodeMeshes
 * gives each record its place in one shared block, then cuts the work into pieces that write to
 * separate ranges of it, so their output needs no lock. A piece carries its own verdict and
 * bounds, which the calling thread merges into the meshes once the threads are done. The records
 * must already point to their meshes.
 */
#include "model/file/MeshDecoder.h"

#include <numeric>

#include "engine/core/Tasks.h"
#include "engine/math/IsFinite.h"
#include "model/file/MemoryBlock.h"

namespace brindlow {
namespace {

using engine::Vec2;
using engine::Vec3;
using engine::Vertex;

// Small enough to stay in a core's cache from reading to decoding, and to answer a cancel at once.
constexpr uint32_t kPieceLength = 16 * 1024;

// A run of a record's vertices or indices.
struct Piece {
  // An index into the records and equally into the targets, which PlaceArrays returns in the same
  // order.
  uint32_t record;
  uint32_t first;
  uint32_t count;
  bool isIndices;
  // Set by the thread that decodes the piece and read by the caller afterwards, which then throws.
  bool isSound = true;
  engine::Bounds bounds;
};

struct Target {
  Vertex* vertices;
  uint32_t* indices;
};

// What a thread reads the arrays of a piece into.
struct Scratch {
  std::vector<Vec3> positions, normals;
  std::vector<Vec2> textures;
  std::vector<engine::Vec4> colours;
};

// The piece's part of an array, or null when the file has none.
template <class T>
const T* ReadPart(const ByteSource& source, uint64_t array, const Piece& piece, std::vector<T>& memory) {
  if (!array) return nullptr;
  // The same length each time, so a thread's memory is allocated once and reused. No piece is
  // longer than this.
  memory.resize(kPieceLength);
  source.Read(array + uint64_t{piece.first} * sizeof(T), std::as_writable_bytes(std::span(memory).first(piece.count)));
  return memory.data();
}

engine::PackedDirection ToNormal(Vec3 normal) {
  float squared = glm::dot(normal, normal);
  // A negated test, so that NaN, which fails both comparisons, gives zero too, as do lengths up to
  // 1e-5 and squares that overflow to infinity.
  if (!(squared > 1e-10f && squared < std::numeric_limits<float>::infinity())) return engine::PackDirection(Vec3(0));
  // (0, 0, 2) has the square 4 and is divided by 2; nearly unit normals are kept as they are.
  return engine::PackDirection(std::abs(squared - 1) < 1e-4f ? normal : normal / std::sqrt(squared));
}

Vec2 ToTexture(Vec2 uv) {
  return std::isfinite(uv.x) && std::isfinite(uv.y) ? uv : Vec2(0);
}

engine::Color32 ToColour(engine::Vec4 colour) {
  auto toByte = [](float value) {  // rounds halves to even; what is no number becomes 0
    // 0.5 gives 127.5 and so 128, 3.0 is held to 255, and negative values become 0.
    return static_cast<uint8_t>(std::nearbyint(value > 0 ? std::min(value, 1.0f) * 255 : 0.0f));
  };
  return {toByte(colour.r), toByte(colour.g), toByte(colour.b), toByte(colour.a)};
}

void DecodeVertices(const ByteSource& source, const MeshRecord& record, float scale, Vertex* target, Piece& piece) {
  target += piece.first;
  thread_local Scratch scratch;
  const Vec3* positions = ReadPart(source, record.positions, piece, scratch.positions);
  const Vec3* normals = ReadPart(source, record.normals, piece, scratch.normals);
  const Vec2* textures = ReadPart(source, record.textures, piece, scratch.textures);
  const engine::Vec4* colours = ReadPart(source, record.colours, piece, scratch.colours);
  for (uint32_t i = 0; i < piece.count; i++) {
    Vertex vertex;
    vertex.position = positions[i] * scale;
    // Checked after scaling, which may itself overflow. One bad position marks the whole piece for
    // good.
    piece.isSound &= engine::IsFinite(vertex.position);
    piece.bounds.Grow(vertex.position);
    if (normals) vertex.normal = ToNormal(normals[i]);
    if (textures) vertex.uv = ToTexture(textures[i]);
    if (colours) vertex.color = ToColour(colours[i]);
    target[i] = vertex;
  }
}

// Points have an index each.
void DecodeIndices(const ByteSource& source, const MeshRecord& record, uint32_t* target, Piece& piece) {
  std::span<uint32_t> indices(target + piece.first, piece.count);
  if (!record.indices) {
    std::iota(indices.begin(), indices.end(), piece.first);
    return;
  }
  source.Read(record.indices + uint64_t{piece.first} * sizeof(uint32_t), std::as_writable_bytes(indices));
  uint32_t largest = 0;
  for (uint32_t index : indices) largest = std::max(largest, index);
  // The largest index decides for the piece: with 4 vertices, 3 passes and 4 fails. Indices
  // without any vertices fail too.
  piece.isSound = largest < record.vertexCount;
}

uint32_t IndexCount(const MeshRecord& record) {
  return record.indices ? record.indexCount : record.vertexCount;
}

// The bytes that the piece took from the file, for the progress. Positions with normals make 24 a
// vertex; the indices made up for points cost none.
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
  // Each mesh shares the ownership of this block. The raw pointers in the targets hold only as
  // long as one of them keeps it.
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
    // 40,000 vertices give pieces from 0, 16,384 and 32,768, the last with 7,232. The step is
    // never more than what is left, so `first` ends at the count and cannot wrap around 32 bits. A
    // count of 0 gives no piece.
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

void DecodeMeshes(const ByteSource& source, std::vector<MeshRecord>& records, float scale,
                  const std::stop_token& cancel, ReadProgress& progress) {
  std::vector<Target> targets = PlaceArrays(records);
  std::vector<Piece> pieces = CutIntoPieces(records);
  engine::ParallelFor(pieces.size(), 16, [&](size_t i) {
    if (cancel.stop_requested()) return;
    Piece& piece = pieces[i];
    const MeshRecord& record = records[piece.record];
    if (piece.isIndices) {
      DecodeIndices(source, record, targets[piece.record].indices, piece);
    } else {
      DecodeVertices(source, record, scale, targets[piece.record].vertices, piece);
    }
    progress.Add(FileSize(record, piece));
  });
  // Must come before the pieces are taken over: those skipped by a cancel still count as sound,
  // though their arrays were not filled.
  if (cancel.stop_requested()) throw engine::Cancelled();
  // Goes by the order of the pieces, so the fault reported here does not depend on which thread
  // was first.
  for (const Piece& piece : pieces) TakeOver(piece, *records[piece.record].mesh);
  for (MeshRecord& record : records) {
    if (record.vertexCount == 0) record.mesh->data.bounds = {Vec3(0), Vec3(0)};
    record.mesh->data.checked = true;
  }
}

}  // namespace brindlow
