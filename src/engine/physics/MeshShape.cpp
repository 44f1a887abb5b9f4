/*
 * Gives the colliders of one mesh a common set of triangles and, for larger meshes, a search tree
 * built by a job. The map holds weak pointers, so a shape lives as long as its users, and its
 * destructor clears the entry. IsTreeReady starts the job when first asked and takes over the
 * result once it is complete.
 */
#include "engine/physics/MeshShape.h"

namespace engine {
namespace {

std::unordered_map<uint64_t, std::weak_ptr<MeshShape>>& Shapes() {
  static std::unordered_map<uint64_t, std::weak_ptr<MeshShape>> shapes;  // by the mesh's key
  return shapes;
}

}  // namespace

std::shared_ptr<MeshShape> MeshShape::Of(const Mesh& mesh) {
  std::weak_ptr<MeshShape>& known = Shapes()[mesh.Key()];
  std::shared_ptr<MeshShape> shape = known.lock();
  // Colliders that still hold the outdated shape keep it alive, while new requests get the one
  // that replaces it here.
  if (!shape || !shape->IsCurrent(mesh)) known = shape = std::make_shared<MeshShape>(mesh);
  return shape;
}

MeshShape::MeshShape(const Mesh& mesh)
    : mesh_(mesh.Key()), triangles_{mesh.DataOwner(), mesh.Vertices(), mesh.Indices(), {}, 0} {
  for (const MeshPart& part : mesh.Parts()) {
    if (part.topology != Topology::Triangles) continue;
    // A part of 300 indices from 0 and one of 30 from 600 give the runs {0, 0} and {100, 600} and
    // a count of 110.
    triangles_.runs.push_back({triangles_.count, part.firstIndex});
    triangles_.count += part.indexCount / 3;
  }
  if (mesh.Parts().empty()) {
    triangles_.runs.push_back({0, 0});
    triangles_.count = static_cast<uint32_t>(mesh.Indices().size() / 3);
  }
}

MeshShape::~MeshShape() {
  auto known = Shapes().find(mesh_);
  // The entry may already belong to a newer shape of the same mesh, which must stay.
  if (known != Shapes().end() && known->second.expired()) Shapes().erase(known);
}

bool MeshShape::IsCurrent(const Mesh& mesh) const {
  return mesh.Indices().data() == triangles_.indices.data() && mesh.Indices().size() == triangles_.indices.size() &&
         mesh.Vertices().data() == triangles_.vertices.data();
}

bool MeshShape::IsTreeReady() {
  if (isBuilt_ || triangles_.count <= kFewTriangles) return isBuilt_;
  if (!building_) {
    // The job works on its own copy, whose owner keeps the arrays alive even if this shape is
    // destroyed first.
    auto build = [triangles = triangles_] { return triangles.BuildTree(); };
    building_ = StartJob(std::move(build));
  }
  if (!building_->IsComplete()) return false;
  tree_ = building_->Result();
  building_.reset();
  return isBuilt_ = true;
}

std::array<Vec3, 3> MeshShape::Triangles::Corners(uint32_t number) const {
  // The first run starts at 0, so the loop ends. With the runs {0, 0} and {100, 600}, triangle 104
  // begins at index 612.
  size_t run = runs.size() - 1;
  while (runs[run].firstNumber > number) --run;
  const uint32_t* corner = &indices[runs[run].firstIndex + (number - runs[run].firstNumber) * size_t{3}];
  return {vertices[corner[0]].position, vertices[corner[1]].position, vertices[corner[2]].position};
}

BoxTree MeshShape::Triangles::BuildTree() const {
  std::vector<Bounds> boxes(count);
  for (uint32_t i = 0; i < count; ++i)
    for (Vec3 corner : Corners(i)) boxes[i].Grow(corner);
  return BoxTree(boxes);
}

}  // namespace engine
