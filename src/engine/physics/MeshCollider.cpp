/*
 * Answers rays, closest points and overlap tests from the triangles of a mesh. Each query takes
 * its input into the mesh's space, where the MeshShape shared with other colliders skips what is
 * out of reach, and narrows the limit that the search reads by reference. Distances and results
 * are those of the world. The shape is fetched on the first query and dropped whenever the mesh or
 * its data changes.
 */
#include "engine/physics/MeshCollider.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/physics/Hull.h"
#include "engine/physics/MeshShape.h"
#include "engine/render/SectionCut.h"

namespace engine {
namespace {

// `size` is above 0 if the ray meets the face's front.
std::optional<float> EnterTriangle(Vec3 origin, Vec3 direction, const std::array<Vec3, 3>& corners, bool isTwoSided) {
  constexpr float kSlack = 1e-6f;  // closes the seams between neighbours
  Vec3 toB = corners[1] - corners[0], toC = corners[2] - corners[0];
  Vec3 across = glm::cross(direction, toC);
  float size = glm::dot(toB, across);
  // Written as a negation so that a NaN is rejected too. Zero means a ray parallel to the face or
  // a triangle without area, and would be divided by below.
  if (!(size > 0 || (isTwoSided && size < 0))) return std::nullopt;
  Vec3 from = origin - corners[0];
  float b = glm::dot(from, across) / size;
  if (!(b >= -kSlack && b <= 1 + kSlack)) return std::nullopt;
  Vec3 around = glm::cross(from, toB);
  float c = glm::dot(direction, around) / size;
  if (!(c >= -kSlack && b + c <= 1 + kSlack)) return std::nullopt;
  return glm::dot(toC, around) / size;
}

// A lower bound of the factor by which `toWorld` scales any length.
float LeastScale(const Mat4& toWorld) {
  Vec3 x(toWorld[0]), y(toWorld[1]), z(toWorld[2]);
  float least = std::min({glm::length(x), glm::length(y), glm::length(z)});
  float skew = std::abs(glm::dot(x, y)) + std::abs(glm::dot(y, z)) + std::abs(glm::dot(z, x));
  // The shortest column is a valid bound only while the axes are at right angles. Scales of 2, 3
  // and 4 give 1.9998, slightly less to allow for rounding. A skewed matrix gives 0, with which
  // ClosestPoint skips no box: slower, but still correct.
  return skew < 1e-4f * least * least ? least * 0.9999f : 0;
}

}  // namespace

COMPONENT(MeshCollider, BASE(Collider), FIELD(mesh_), FIELD(isTwoSided_))

void MeshCollider::SetMesh(std::shared_ptr<engine::Mesh> mesh) {
  mesh_ = std::move(mesh);
  shape_ = nullptr;
  ShapeChanged();
}

// Has to run before the collider's box is computed, since PlacedLocalBounds returns the bounds
// stored here.
void MeshCollider::Refresh() {
  if (mesh_) mesh_->NoteCollider();
  localBounds_ = mesh_ ? mesh_->LocalBounds() : Bounds();
  shape_ = nullptr;
}

// Those that are placed are refreshed when the mesh is given other data.
MeshShape& MeshCollider::Shape() const {
  // A collider that is not placed misses edits of its mesh, so it asks again each time and
  // MeshShape::Of checks the data. The mesh must not be null, which the queries check first.
  if (!shape_ || !IsPlaced()) shape_ = MeshShape::Of(*mesh_);
  return *shape_;
}

Bounds MeshCollider::WorldBounds() const {
  return mesh_ ? Transformed(mesh_->LocalBounds(), Owner().LocalToWorld()) : Bounds();
}

std::optional<Collider::Entry> MeshCollider::Enter(const Ray& ray, float length, const SectionCut* cut) const {
  if (!mesh_) return std::nullopt;
  const bool isTwoSided = isTwoSided_ || cut;
  Mat4 toLocal = Owner().WorldToLocal();
  Vec3 origin(toLocal * Vec4(ray.origin, 1));
  Vec3 direction = Mat3(toLocal) * ray.direction;  // distances stay those of the world
  MeshShape& shape = Shape();
  int nearest = -1;
  shape.Search(length, RayReach(origin, direction), [&](uint32_t triangle) {
    std::optional<float> distance = EnterTriangle(origin, direction, shape.Triangle(triangle), isTwoSided);
    int number = static_cast<int>(triangle);
    if (!distance || *distance < 0 || *distance > length) return;
    // Of triangles hit at the same distance, the lowest number wins, so the result does not depend
    // on the order of the search.
    if (nearest >= 0 && *distance == length && nearest < number) return;
    // Tested before length shrinks, or a point that the cut removes would hide the faces behind
    // it.
    if (cut && cut->Removes(ray.At(*distance))) return;
    length = *distance;
    nearest = number;
  });
  if (nearest < 0) return std::nullopt;
  auto [a, b, c] = shape.Triangle(nearest);
  // A vector on the left multiplies by the transpose, here that of the inverse, which keeps
  // normals perpendicular under uneven scale.
  Vec3 normal = glm::normalize(glm::cross(b - a, c - a) * Mat3(toLocal));
  return Entry{length, isTwoSided && glm::dot(normal, ray.direction) > 0 ? -normal : normal, nearest};
}

Vec3 MeshCollider::ClosestPoint(Vec3 point) const {
  if (!mesh_) return Owner().Position();
  const Mat4& toWorld = Owner().LocalToWorld();
  Vec3 localPoint = Owner().ToLocal(point);
  float scale = LeastScale(toWorld);
  Vec3 closest = Owner().Position();
  float limit = std::numeric_limits<float>::max();
  // Multiplying by the least scale gives at most the true world distance, so a box that holds the
  // closest point is not skipped.
  auto reach = [&](const Bounds& box) { return glm::distance(localPoint, Closest(box, localPoint)) * scale; };
  MeshShape& shape = Shape();
  shape.Search(limit, reach, [&](uint32_t triangle) {
    std::array<Vec3, 3> corners = shape.Triangle(triangle);
    // The comparison is made in the world because uneven scale can change which point is closest.
    for (Vec3& corner : corners) corner = Vec3(toWorld * Vec4(corner, 1));
    Vec3 candidate = ClosestOnTriangle(point, corners[0], corners[1], corners[2]);
    float distance = glm::distance(point, candidate);
    if (distance >= limit) return;
    limit = distance;
    closest = candidate;
  });
  return closest;
}

bool MeshCollider::AnyPiece(const Bounds& near, const HullTest& test) const {
  if (!mesh_) return false;
  const Mat4& toWorld = Owner().LocalToWorld();
  // The box around the transformed box can be larger than what was asked for, hence the second
  // test against near in the world.
  Bounds localNear = Transformed(near, Owner().WorldToLocal());
  // Also tells whether a piece was found: reach gives 0 for a box that matters, which is within a
  // limit of 0, and -1 then ends the search.
  float limit = 0;
  auto reach = [&](const Bounds& box) { return box.Intersects(localNear) ? 0 : BoxTree::kOutOfReach; };
  MeshShape& shape = Shape();
  shape.Search(limit, reach, [&](uint32_t triangle) {
    if (limit < 0) return;
    std::array<Vec3, 3> corners = shape.Triangle(triangle);
    Bounds box;
    for (Vec3& corner : corners) {
      corner = Vec3(toWorld * Vec4(corner, 1));
      box.Grow(corner);
    }
    if (box.Intersects(near) && test(Hull::Triangle(corners[0], corners[1], corners[2]))) limit = -1;
  });
  return limit < 0;
}

}  // namespace engine
