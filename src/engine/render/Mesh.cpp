/*
 * Holds the geometry of meshes, checks it and keeps the renderer informed. Data comes in as a
 * MeshData, whose spans point into arrays that its owner keeps alive; Check measures it and notes
 * a fault. The constructor and SetData both pass it through Adopt, which checks what wasn't
 * checked yet and swaps damaged data for a visible box. A mesh holds a slot in RenderScene from
 * construction to destruction, and the renderer finds it there.
 */
#include "engine/render/Mesh.h"

#include "engine/core/Log.h"
#include "engine/render/RenderScene.h"

namespace engine {

namespace {

struct OwnedArrays {
  std::vector<Vertex> vertices;
  std::vector<uint32_t> indices;
};

// A box of thin crossed sheets: easy to see, and not taken for a part.
MeshData DamagedMesh() {
  std::vector<Vertex> vertices;
  std::vector<uint32_t> indices;
  const Color32 color{255, 0, 150, 255};
  for (int axis = 0; axis < 3; ++axis) {
    const auto first = static_cast<uint32_t>(vertices.size());
    for (int corner = 0; corner < 4; ++corner) {
      Vec3 position(0);
      position[(axis + 1) % 3] = corner & 1 ? 0.1f : -0.1f;
      position[(axis + 2) % 3] = corner & 2 ? 0.1f : -0.1f;
      Vec3 normal(0);
      normal[axis] = 1;
      vertices.push_back({position, PackDirection(normal), {}, {corner & 1, corner >> 1}, color});
    }
    // The same two triangles in both windings, so that a sheet is seen from either side when back
    // faces are culled.
    for (uint32_t index : {0, 1, 2, 2, 1, 3, 0, 2, 1, 1, 2, 3}) indices.push_back(first + index);
  }
  MeshData data = MeshData::Take(std::move(vertices), std::move(indices));
  data.Check();
  return data;
}

std::string FindFault(const MeshData& data) {
  for (size_t i = 0; i < data.parts.size(); ++i) {
    const MeshPart& part = data.parts[i];
    // Subtracts instead of adding, because firstIndex + indexCount can wrap round in 32 bits:
    // 4294967290 + 12 would give 6. The first test keeps the subtraction from going below zero.
    if (part.firstIndex > data.indices.size() || part.indexCount > data.indices.size() - part.firstIndex)
      return fmt::format("part {} ends beyond the {} indices", i, data.indices.size());
    const uint32_t corners = part.topology == Topology::Triangles ? 3 : part.topology == Topology::Lines ? 2 : 1;
    if (part.indexCount % corners != 0)
      return fmt::format("part {} has {} indices, no multiple of {}", i, part.indexCount, corners);
  }
  const auto isPoints = [](const MeshPart& part) { return part.topology == Topology::Points; };
  if (!data.points.empty() && (!data.vertices.empty() || !std::ranges::all_of(data.parts, isPoints)))
    return "packed points are mixed with other geometry";
  const size_t count = data.vertices.size() + data.points.size();
  uint32_t largest = 0;
  for (uint32_t index : data.indices) largest = std::max(largest, index);
  if (!data.indices.empty() && largest >= count)
    return fmt::format("index {} is out of range: there are {} vertices", largest, count);
  return {};
}

}  // namespace

static MeshPart Whole(const MeshData& data) {
  return {0, static_cast<uint32_t>(data.indices.size()), Topology::Triangles};
}

MeshData MeshData::Take(std::vector<Vertex> vertices, std::vector<uint32_t> indices, std::vector<MeshPart> parts) {
  auto arrays = std::make_shared<OwnedArrays>(OwnedArrays{std::move(vertices), std::move(indices)});
  MeshData data;
  // The spans point into vectors on the heap, which stay put when the MeshData is moved or copied.
  // The owner is set last, since moving the pointer away empties it.
  data.vertices = arrays->vertices;
  data.indices = arrays->indices;
  data.parts = std::move(parts);
  data.owner = std::move(arrays);
  return data;
}

void MeshData::Check() {
  checked = true;
  // Done first, so that the default part is tested too: 4 indices without parts are a fault, being
  // no multiple of 3.
  if (parts.empty()) parts.push_back(Whole(*this));
  fault = FindFault(*this);
  bounds = {};
  for (const Vertex& vertex : vertices) bounds.Grow(vertex.position);
  for (const ColoredPoint& point : points) bounds.Grow(point.position);
  if (vertices.empty() && points.empty()) bounds = {Vec3(0), Vec3(0)};
  // Comparing with a number that is none gives false and leaves it out of the bounds, so look again.
  float sum = 0;
  // A finite number times 0 is 0, while infinity or NaN gives NaN, which sticks to the sum and
  // differs from 0. One test at the end then covers all positions.
  for (const Vertex& vertex : vertices) sum += (vertex.position.x + vertex.position.y + vertex.position.z) * 0.0f;
  for (const ColoredPoint& point : points) sum += (point.position.x + point.position.y + point.position.z) * 0.0f;
  if (fault.empty() && sum != 0) fault = "a vertex's position is no number";
}

Mesh::Mesh(std::string name) : Mesh(std::move(name), MeshData{}) {}

Mesh::Mesh(std::string name, MeshData data) : name_(std::move(name)) {
  Adopt(std::move(data));
  slot_ = RenderScene::Get().meshes.Add(this);
}

Mesh::~Mesh() {
  RenderScene::Get().meshes.Remove(slot_);
}

void Mesh::Adopt(MeshData data) {
  if (!data.checked) data.Check();
  if (data.parts.empty()) data.parts.push_back(Whole(data));  // the caller has checked the data
  damaged_ = !data.fault.empty();
  if (damaged_) {
    Log::Error("[Render] Mesh \"{}\" is damaged and shown as a crossed box: {}", name_, data.fault);
    data = DamagedMesh();
  }
  data_ = std::move(data);
  // Outline normals go by vertex number, so they outlive new data only when the count stays the
  // same.
  if (outlineNormals_.size() != data_.vertices.size()) outlineNormals_.clear();
}

void Mesh::SetData(MeshData data) {
  Adopt(std::move(data));
  // The renderer hears of the change before the listeners do.
  RenderScene::Get().MeshChanged(*this);
  Edited()(*this);
}

Event<Mesh&>& Mesh::Edited() {
  static Event<Mesh&> edited;
  return edited;
}

void Mesh::SetOutlineNormals(std::vector<PackedDirection> normals) {
  // A list of the wrong length leaves the earlier normals in place.
  if (normals.size() != data_.vertices.size()) {
    Log::Warning("[Render] {} outline normals do not fit the {} vertices of mesh \"{}\"", normals.size(),
                 data_.vertices.size(), name_);
    return;
  }
  outlineNormals_ = std::move(normals);
  RenderScene::Get().meshes.Changed(slot_);
}

}  // namespace engine
