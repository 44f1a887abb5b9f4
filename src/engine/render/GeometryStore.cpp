/*
 * Copies the scene's meshes into shared buffers and tells the scene where each one lies. Update
 * takes the news first: removed meshes give back their ranges, changed ones that are already shown
 * are uploaded at once, and new ones join a queue. The queue is then worked off from the front
 * within the byte budget, and a mesh that does not fit goes on in the next call. Finish runs only
 * after the last byte, so a mesh is never announced half uploaded.
 */
#include "engine/render/GeometryStore.h"

#include "engine/render/Mesh.h"
#include "engine/render/RenderScene.h"

namespace engine {

static constexpr size_t kFirstCapacity = 1 << 16;

// WriteVertices takes the points if there are any and otherwise the vertices, so a mesh must fill
// only one of the two.
static size_t VertexCount(const Mesh& mesh) {
  return mesh.Vertices().size() + mesh.Points().size();
}

GeometryStore::GeometryStore(gpu::Device& device, RenderScene& scene)
    : scene_(scene),
      vertices_(device, sizeof(Vertex), kFirstCapacity),
      indices_(device, sizeof(uint32_t), kFirstCapacity),
      outlineNormals_(device, sizeof(PackedDirection), kFirstCapacity) {
  places_.reserve(kFirstCapacity);  // address space only; growing by copying would overrun a slice
}

void GeometryStore::Reserve(size_t vertexCount, size_t indexCount) {
  vertices_.Reserve(vertexCount);
  indices_.Reserve(indexCount);
}

void GeometryStore::Release(Place& place) {
  vertices_.Free(place.vertices);
  indices_.Free(place.indices);
  outlineNormals_.Free(place.outlineNormals);
  // The slot may still stand in the queue. Keeping isPending stops a new mesh in the same slot
  // from being queued twice.
  place = {.isPending = place.isPending};
}

// Finds room for the mesh; keeps the old one where the new data fits.
void GeometryStore::Prepare(Place& place, const Mesh& mesh) {
  const size_t vertexCount = VertexCount(mesh), indexCount = mesh.Indices().size();
  const size_t normalCount = mesh.OutlineNormals().size();
  const bool fits = vertexCount <= place.vertices.count && indexCount <= place.indices.count;
  // A large range used to less than a quarter is given back. A shown mesh that grows from 1000 to
  // 1500 vertices asks for 3000, and asks anew only above 3000 or below 750.
  const bool wastes = place.vertices.count > 1024 && vertexCount < place.vertices.count / 4;
  if (!fits || wastes) {
    // Changing meshes grow by steps, so that they find room in place most times.
    const size_t spare = place.isThere ? 2 : 1;
    vertices_.Take(place.vertices, vertexCount * spare);
    indices_.Take(place.indices, indexCount * spare);
  }
  // They come later than the vertices, which stay where they are.
  if (normalCount != place.outlineNormals.count) outlineNormals_.Take(place.outlineNormals, normalCount);
  // New data makes a half-done upload start over. Outline normals are written whole here, outside
  // the budget.
  place.uploaded = 0;
  outlineNormals_.Write(place.outlineNormals, std::as_bytes(mesh.OutlineNormals()));
}

// Packed points become whole vertices on the way, a few at a time.
void GeometryStore::WriteVertices(const Place& place, const Mesh& mesh, size_t fromByte, size_t toByte) {
  if (mesh.Points().empty())
    return vertices_.Write(place.vertices, std::as_bytes(mesh.Vertices()).subspan(fromByte, toByte - fromByte),
                           fromByte);
  constexpr size_t kBatch = 8192;
  std::vector<Vertex> batch(kBatch);
  // The budget may cut a vertex in two. The start is rounded down and the end up, so that vertex
  // is written whole in both calls.
  const size_t end = (toByte + sizeof(Vertex) - 1) / sizeof(Vertex);
  for (size_t first = fromByte / sizeof(Vertex); first < end; first += kBatch) {
    const auto points = mesh.Points().subspan(first, std::min(kBatch, end - first));
    for (size_t i = 0; i < points.size(); ++i) {
      batch[i].position = points[i].position;
      batch[i].color = points[i].color;
    }
    vertices_.Write(place.vertices, std::as_bytes(std::span(batch).first(points.size())), first * sizeof(Vertex));
  }
}

size_t GeometryStore::Upload(Place& place, const Mesh& mesh, size_t budget) {
  const auto indices = std::as_bytes(mesh.Indices());
  // `uploaded` counts through vertices and indices as one row of bytes. With 1000 bytes of
  // vertices, 400 of indices, 900 done and a budget of 300, this call writes the last 100 bytes of
  // vertices and the first 200 of indices.
  const size_t start = place.uploaded, middle = VertexCount(mesh) * sizeof(Vertex);
  const size_t end = start + std::min(budget, middle + indices.size() - start);
  if (start < middle) WriteVertices(place, mesh, start, std::min(end, middle));
  if (end > middle) {
    const size_t from = std::max(start, middle) - middle;
    indices_.Write(place.indices, indices.subspan(from, end - middle - from), from);
  }
  place.uploaded = end;
  return end - start;
}

void GeometryStore::Finish(uint32_t slot, const Mesh& mesh) {
  Place& place = places_[slot];
  place.isThere = true;
  // Normals are given relative to the base vertex: with vertices from 5000 and normals from 1200
  // the difference is -3800, and vertex 5003 finds normal 1203.
  const auto baseVertex = static_cast<int32_t>(place.vertices.first);
  const int32_t normals =
      mesh.OutlineNormals().empty() ? kNoOutlineNormals : static_cast<int32_t>(place.outlineNormals.first) - baseVertex;
  scene_.SetMeshPlace(slot, {place.indices.first, baseVertex, normals, true});
}

namespace {
size_t BytesOf(const Mesh& mesh) {
  return VertexCount(mesh) * sizeof(Vertex) + mesh.Indices().size_bytes();
}
}  // namespace

size_t GeometryStore::Update(size_t budget) {
  if (!scene_.meshes.HasNews() && firstPending_ == pending_.size()) return 0;
  if (places_.size() < scene_.meshes.Size()) places_.resize(scene_.meshes.Size());
  const auto onRemoved = [&](uint32_t slot) {
    Release(places_[slot]);
    scene_.SetMeshPlace(slot, {});
  };
  const auto onChanged = [&](uint32_t slot, const Mesh& mesh) {
    Place& place = places_[slot];
    const bool isNew = !place.isThere;
    Prepare(place, mesh);
    if (!isNew) {  // shown already: must not be seen half changed
      Upload(place, mesh, SIZE_MAX);
      Finish(slot, mesh);
    } else if (!place.isPending) {
      place.isPending = true;
      pending_.push_back(slot);
    }
  };
  scene_.meshes.TakeNews(onRemoved, onChanged);

  size_t used = 0;
  // Entries whose mesh has gone are skipped. A mesh that is still incomplete has used up the
  // budget and stays at the front.
  while (firstPending_ < pending_.size() && used < budget) {
    const uint32_t slot = pending_[firstPending_];
    Place& place = places_[slot];
    const Mesh* mesh = scene_.meshes[slot];
    if (mesh && !place.isThere) {
      used += Upload(place, *mesh, budget - used);
      if (place.uploaded < BytesOf(*mesh)) break;
      Finish(slot, *mesh);
    }
    place.isPending = false;
    ++firstPending_;
  }
  // Finished entries stay in front of firstPending_ until the whole queue is done, which saves
  // moving the rest each time.
  if (firstPending_ == pending_.size()) {
    pending_.clear();
    firstPending_ = 0;
  }
  return used;
}

size_t GeometryStore::PendingBytes() const {
  size_t bytes = 0;
  for (size_t i = firstPending_; i < pending_.size(); ++i)
    if (const Mesh* mesh = scene_.meshes[pending_[i]]) bytes += BytesOf(*mesh) - places_[pending_[i]].uploaded;
  return bytes;
}

}  // namespace engine
