#include "engine/render/GeometryStore.h"

#include "engine/render/Mesh.h"
#include "engine/render/RenderScene.h"

namespace engine {

void RangeAllocator::Forget(std::map<uint32_t, uint32_t>::iterator range) {
  const auto [first, last] = freeByCount_.equal_range(range->second);
  freeByCount_.erase(std::find_if(first, last, [&](const auto& entry) { return entry.second == range->first; }));
  free_.erase(range);
}

uint32_t RangeAllocator::Take(uint32_t count) {
  if (const auto found = freeByCount_.lower_bound(count); found != freeByCount_.end()) {
    const uint32_t start = found->second, rest = found->first - count;
    Forget(free_.find(start));
    if (rest > 0) {
      free_.emplace(start + count, rest);
      freeByCount_.emplace(rest, start + count);
    }
    return start;
  }
  end_ += count;
  return end_ - count;
}

void RangeAllocator::Free(uint32_t start, uint32_t count) {
  if (count == 0) return;
  auto next = free_.lower_bound(start);
  if (next != free_.end() && next->first == start + count) {
    count += next->second;
    Forget(next);
  }
  next = free_.lower_bound(start);
  if (next != free_.begin()) {
    const auto before = std::prev(next);
    if (before->first + before->second == start) {
      start = before->first;
      count += before->second;
      Forget(before);
    }
  }
  if (start + count == end_) {
    end_ = start;
    return;
  }
  free_.emplace(start, count);
  freeByCount_.emplace(count, start);
}

GeometryStore::GeometryStore(gpu::Device& device, RenderScene& scene) : device_(device), scene_(scene) {
  for (Pool* pool : {&vertices_, &indices_, &outlineNormals_}) {
    pool->capacity = 1 << 16;
    pool->buffer = device_.CreateBuffer(size_t{pool->capacity} * pool->elementBytes);
  }
}

GeometryStore::~GeometryStore() {
  for (Pool* pool : {&vertices_, &indices_, &outlineNormals_}) device_.DeleteBuffer(pool->buffer);
}

void GeometryStore::Grow(Pool& pool, uint32_t capacity) {
  const gpu::Handle larger = device_.CreateBuffer(size_t{capacity} * pool.elementBytes);
  if (pool.used > 0) device_.CopyBuffer(pool.buffer, 0, larger, 0, size_t{pool.used} * pool.elementBytes);
  device_.DeleteBuffer(pool.buffer);
  pool.buffer = larger;
  pool.capacity = capacity;
}

void GeometryStore::Reserve(size_t vertexCount, size_t indexCount) {
  const auto reserve = [&](Pool& pool, size_t count) {
    const size_t needed = std::min<size_t>(pool.ranges.End() + count, UINT32_MAX);
    if (needed > pool.capacity) Grow(pool, static_cast<uint32_t>(needed));
  };
  reserve(vertices_, vertexCount);
  reserve(indices_, indexCount);
}

void GeometryStore::Release(Place& place) {
  vertices_.ranges.Free(place.firstVertex, place.vertexCount);
  indices_.ranges.Free(place.firstIndex, place.indexCount);
  outlineNormals_.ranges.Free(place.firstNormal, place.normalCount);
  const bool isPending = place.isPending;
  place = {};
  place.isPending = isPending;
}

// Finds room for the mesh; keeps the old one where the new data fits.
void GeometryStore::Prepare(uint32_t slot, const Mesh& mesh) {
  Place& place = places_[slot];
  const auto vertexCount = static_cast<uint32_t>(mesh.Vertices().size());
  const auto indexCount = static_cast<uint32_t>(mesh.Indices().size());
  const auto normalCount = static_cast<uint32_t>(mesh.OutlineNormals().size());
  const bool fits =
      vertexCount <= place.vertexCount && indexCount <= place.indexCount && normalCount <= place.normalCount;
  const bool wastes = place.vertexCount > 1024 && vertexCount < place.vertexCount / 4;
  if (!fits || wastes) {
    const bool wasThere = place.isThere;
    Release(place);
    place.isThere = wasThere;
    // Changing meshes grow by steps, so that they find room in place most times.
    const uint32_t spare = wasThere ? 2 : 1;
    place.vertexCount = vertexCount * spare;
    place.indexCount = indexCount * spare;
    place.normalCount = normalCount;
    place.firstVertex = vertices_.ranges.Take(place.vertexCount);
    place.firstIndex = indices_.ranges.Take(place.indexCount);
    place.firstNormal = outlineNormals_.ranges.Take(normalCount);
    for (Pool* pool : {&vertices_, &indices_, &outlineNormals_}) {
      const uint64_t end = pool->ranges.End();
      if (end > pool->capacity)
        Grow(*pool, static_cast<uint32_t>(std::min<uint64_t>(std::max(end, uint64_t{pool->capacity} * 2), UINT32_MAX)));
      pool->used = std::max(pool->used, pool->ranges.End());
    }
  }
  place.uploaded = 0;
  device_.WriteBuffer(outlineNormals_.buffer, size_t{place.firstNormal} * 4, mesh.OutlineNormals().data(),
                      size_t{normalCount} * 4);
}

size_t GeometryStore::Upload(Place& place, const Mesh& mesh, size_t budget) {
  const size_t vertexBytes = mesh.Vertices().size_bytes(), total = vertexBytes + mesh.Indices().size_bytes();
  const size_t start = place.uploaded, end = start + std::min(budget, total - start);
  if (start < vertexBytes) {
    device_.WriteBuffer(vertices_.buffer, size_t{place.firstVertex} * 32 + start,
                        reinterpret_cast<const std::byte*>(mesh.Vertices().data()) + start,
                        std::min(end, vertexBytes) - start);
  }
  if (end > vertexBytes) {
    const size_t from = std::max(start, vertexBytes) - vertexBytes;
    device_.WriteBuffer(indices_.buffer, size_t{place.firstIndex} * 4 + from,
                        reinterpret_cast<const std::byte*>(mesh.Indices().data()) + from, end - vertexBytes - from);
  }
  place.uploaded = end;
  return end - start;
}

void GeometryStore::Finish(uint32_t slot, const Mesh& mesh) {
  Place& place = places_[slot];
  place.isThere = true;
  const auto baseVertex = static_cast<int32_t>(place.firstVertex);
  const int32_t normals =
      mesh.OutlineNormals().empty() ? kNoOutlineNormals : static_cast<int32_t>(place.firstNormal) - baseVertex;
  scene_.SetMeshPlace(slot, {place.firstIndex, baseVertex, normals, true});
}

namespace {
size_t BytesOf(const Mesh& mesh) {
  return mesh.Vertices().size_bytes() + mesh.Indices().size_bytes();
}
}  // namespace

void GeometryStore::Update(size_t budget) {
  if (!scene_.meshes.HasNews() && firstPending_ == pending_.size()) return;
  if (places_.size() < scene_.meshes.Size()) places_.resize(scene_.meshes.Size() * 5 / 4 + 16);
  const auto onRemoved = [&](uint32_t slot) {
    Release(places_[slot]);
    scene_.SetMeshPlace(slot, {});
  };
  const auto onChanged = [&](uint32_t slot, const Mesh& mesh) {
    Place& place = places_[slot];
    const bool isNew = !place.isThere;
    Prepare(slot, mesh);
    if (!isNew) {  // shown already: must not be seen half changed
      Upload(place, mesh, SIZE_MAX);
      Finish(slot, mesh);
    } else if (!place.isPending) {
      place.isPending = true;
      pending_.push_back(slot);
    }
  };
  scene_.meshes.TakeNews(onRemoved, onChanged);

  while (firstPending_ < pending_.size() && budget > 0) {
    const uint32_t slot = pending_[firstPending_];
    Place& place = places_[slot];
    const Mesh* mesh = scene_.meshes[slot];
    if (mesh && !place.isThere) {
      budget -= Upload(place, *mesh, budget);
      if (place.uploaded < BytesOf(*mesh)) break;
      Finish(slot, *mesh);
    }
    place.isPending = false;
    ++firstPending_;
  }
  if (firstPending_ == pending_.size()) {
    pending_.clear();
    firstPending_ = 0;
  }
}

size_t GeometryStore::PendingBytes() const {
  size_t bytes = 0;
  for (size_t i = firstPending_; i < pending_.size(); ++i)
    if (const Mesh* mesh = scene_.meshes[pending_[i]]) bytes += BytesOf(*mesh) - places_[pending_[i]].uploaded;
  return bytes;
}

}  // namespace engine
