/*
 * Works out the oriented box of a model or group and derives its faces, rays, bounds and quads
 * from it. WorldBox computes the box afresh on each call, so the results follow a model that moves
 * or changes pose. The quads hang below holder objects that are made on demand at the box's pose
 * and destroyed when hidden. Ray hits on snapping planes are pure arithmetic on the box, so they
 * need no plane object in the scene. While the alignment surfaces are shown the model's own mesh
 * colliders are switched off, and hiding the surfaces gives them back.
 */
#include "layout/alignment/AlignableObject.h"

#include "engine/core/World.h"
#include "engine/math/Math.h"
#include "engine/physics/MeshCollider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Template.h"
#include "layout/alignment/AlignmentManager.h"
#include "layout/alignment/faces/AlignableSurface.h"
#include "layout/alignment/snapping/AlignmentSnappingManager.h"
#include "layout/editing/poses/PoseController.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "model/MeshVisibility.h"
#include "model/tree/MeshNodeViewModel.h"

namespace brindlow {

using engine::Quat;
using engine::SceneObject;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr float kClearance = 0.0005f;  // metres between a face and what is drawn over it
constexpr float kPlaneFactor = 2;      // a snapping plane's size over its face's
constexpr float kTouching = 1e-5f;     // a ray that starts this far beyond a plane still hits it

// Turns a quad's forward axis into the side's direction.
Quat RotationOfSide(int side) {
  // In the order of AlignableSurfaceSide. Side 4, PosZ, needs no turn because a quad's forward
  // axis is +z already, and side 5 is half a turn about y.
  static const Vec3 kAngles[kSideCount] = {{0, 90, 0}, {0, -90, 0}, {-90, 0, 0}, {90, 0, 0}, {0, 0, 0}, {0, 180, 0}};
  return engine::FromAngles(kAngles[side]);
}

// Never zero, so that the quads of a flat box keep a transform that can be inverted.
Vec2 FaceSize(int side, Vec3 halfSize) {
  const Vec3 size = glm::max(2.0f * halfSize, Vec3(kTouching));
  const int axis = AxisOfSide(side);
  // Gives width and height as the quad has them after RotationOfSide. A half size of (1, 2, 3)
  // gives (6, 4) for the x sides, (2, 6) for the y sides and (2, 4) for the z sides.
  return {axis == 0 ? size.z : size.x, axis == 1 ? size.z : size.y};
}

// Adds up how far each turned half axis reaches along the world axes. A half size of (2, 1, 1)
// turned by 90 degrees about y gives extents of (1, 1, 2).
engine::Bounds BoundsAround(Vec3 centre, Quat rotation, Vec3 halfSize) {
  const glm::mat3 axes = glm::mat3_cast(rotation);
  const Vec3 extents = glm::abs(axes[0]) * halfSize.x + glm::abs(axes[1]) * halfSize.y + glm::abs(axes[2]) * halfSize.z;
  return {centre - extents, centre + extents};
}

}  // namespace

void AlignableObject::GenerateAlignmentSurfaces() {
  // OnDestroy signs off from the managers only if this is set. The overload for groups leaves it
  // false.
  isRegistered_ = true;
  AlignmentManager::Instance->AlignableObjectCreated(*this);
  AlignmentSnappingManager::Instance->AddAlignableObject(*this);
}

void AlignableObject::GenerateAlignmentSurfaces(const engine::Bounds& alignmentBounds) {
  // Stored without the world scale because WorldBox multiplies by it again: extents of 2 at a
  // scale of 0.5 are kept as 4. Only the x scale is read here and in the rest of the class, so the
  // scale has to be uniform.
  groupHalfSize_ = alignmentBounds.Extents() / Owner().WorldScale().x;
}

void AlignableObject::OnDestroy() {
  if (!isRegistered_) return;
  // The managers may already be gone when the object is destroyed, so each one is tested by
  // itself.
  if (AlignmentManager::Instance) AlignmentManager::Instance->AlignableObjectDestroyed(*this);
  if (AlignmentSnappingManager::Instance) AlignmentSnappingManager::Instance->RemoveAlignableObject(*this);
}

MeshNodeViewModel* AlignableObject::GetMeshNodeViewModel() const {
  return Owner().Get<MeshNodeViewModel>();
}

ComponentInstance* AlignableObject::GetComponentInstance() const {
  // Looks on the parent, since the alignable object sits one level below its container. Null is
  // also how the manager tells a group's box from a model.
  return Owner().Parent() ? Owner().Parent()->Get<ComponentInstance>() : nullptr;
}

// The box -----------------------------------------------------------------------------------------------

AlignableObject::Box AlignableObject::WorldBox() const {
  const float scale = Owner().WorldScale().x;
  if (groupHalfSize_) return {Owner().Position(), Owner().Rotation(), *groupHalfSize_ * scale};

  const MeshNodeViewModel* node = GetMeshNodeViewModel();
  // Without a mesh to measure, the box shrinks to a point at the object's origin. Callers still
  // get six rays, all starting there.
  if (!node || node->RendererBounds().IsEmpty()) return {Owner().Position(), Owner().Rotation(), Vec3(0)};
  const ComponentInstance* component = GetComponentInstance();
  // The box takes its axes from the container, unless there is no parent or the component has an
  // alternative model. In those cases the object's own rotation counts.
  const bool hasOwnAxes = !Owner().Parent() || (component && component->AlternativeComponentModel());
  const Quat rotation = hasOwnAxes ? Owner().Rotation() : Owner().Parent()->Rotation();
  const Vec3 centre = Owner().Get<PoseController>() ? node->RendererBounds().Centre() : node->CentreR();
  // The centre is in the object's unscaled space, so it is scaled and turned before the position
  // is added.
  return {Owner().Position() + rotation * centre * scale, rotation, node->RendererBounds().Extents() * scale};
}

FaceRays AlignableObject::GetRays() const {
  const Box box = WorldBox();
  FaceRays rays;
  for (int side = 0; side < kSideCount; ++side) {
    const Vec3 outwards = box.rotation * DirectionOfSide(side);
    // For a box at the origin with a half size of (1, 2, 3) and no rotation, side 3 starts at (0,
    // -2, 0) and points to (0, -1, 0).
    rays[side] = {box.centre + outwards * box.halfSize[AxisOfSide(side)], outwards};
  }
  return rays;
}

std::array<Vec3, kSideCount> AlignableObject::GetPositionOfSides() const {
  std::array<Vec3, kSideCount> positions;
  std::ranges::transform(GetRays(), positions.begin(), &RayStruct::Position);
  return positions;
}

int AlignableObject::SideFacing(Vec3 direction) const {
  const FaceRays rays = GetRays();
  const auto along = [&](const RayStruct& ray) { return glm::dot(ray.Direction, direction); };
  // Only the order of the dot products matters, so the direction need not have unit length. On a
  // tie the lowest side wins.
  return static_cast<int>(std::ranges::max_element(rays, {}, along) - rays.begin());
}

engine::Bounds AlignableObject::WorldBounds() const {
  const Box box = WorldBox();
  return BoundsAround(box.centre, box.rotation, box.halfSize);
}

Vec3 AlignableObject::UpAxis() const {
  const ComponentInstance* component = GetComponentInstance();
  if (!component) return Owner().Up();
  // Takes the turn made since the original rotation and applies it to the world's up. A model that
  // has only been turned about the vertical keeps the world's up.
  return component->Owner().Rotation() * glm::inverse(component->OriginalRotation()) * engine::kUp;
}

bool AlignableObject::Rotateable() const {
  // Finds the box axis nearest to the model's up, since a model lying on its side has another axis
  // upright. If that is y, aligned sides 2 and 3 still allow turning, while side 0 forbids it.
  const int upAxis = AxisOfSide(SideFacing(UpAxis()));
  for (int side = 0; side < kSideCount; ++side)
    if (currentAlignedSides_[side] && AxisOfSide(side) != upAxis) return false;
  return true;
}

// An object at the box's centre and along its axes, with a world scale of 1.
SceneObject* AlignableObject::MakeHolder(const char* name, const Box& box) const {
  SceneObject* holder = Owner().World().Create(name, &Owner());
  holder->SetPose(box.centre, box.rotation);
  // Cancels the owner's scale so that children can be placed in metres: at a world scale of 0.1
  // the holder gets a local scale of 10.
  holder->SetLocalScale(Vec3(1 / Owner().WorldScale().x));
  return holder;
}

// Alignment surfaces ------------------------------------------------------------------------------------

void AlignableObject::ShowAlignmentSurfaces() {
  // A second call must not build another set of quads, so the holder's existence marks the
  // surfaces as shown.
  if (surfaceHolder_) return;
  SetModelColliderState(false);
  const Box box = WorldBox();
  surfaceHolder_ = MakeHolder("AlignmentSurfaceHolder", box);
  for (int side = 0; side < kSideCount; ++side) {
    SceneObject& object = *AlignmentManager::Instance->AlignableSurfaceTemplate().Make(surfaceHolder_);
    const Vec2 size = FaceSize(side, box.halfSize);
    // The minus sign puts each quad on the face opposite to its side, so that its forward axis
    // points into the box.
    object.SetLocalPose(-DirectionOfSide(side) * box.halfSize, RotationOfSide(side));
    object.SetLocalScale(Vec3(size, 1));

    auto* surface = object.Get<AlignableSurface>();
    surface->EstablishCallback(
        [this, surface] {
          if (AlignmentManager::Instance) AlignmentManager::Instance->AlignableSurfaceSelected(*surface, *this);
        },
        static_cast<AlignableSurfaceSide>(side));
    engine::MeshRenderer& renderer = surface->GetSurfaceRenderer();
    // Forward points into the box, so a negative z lifts the drawn quad off the model. It is also
    // widened by the clearance at each edge, which lets neighbouring quads meet: a side of 1 metre
    // is scaled by 1.001.
    renderer.Owner().SetLocalPosition({0, 0, -kClearance});
    renderer.Owner().SetLocalScale(Vec3((size + 2 * kClearance) / size, 1));
    if (surfaceMaterial_) renderer.SetSharedMaterial(surfaceMaterial_);
    alignmentSurfaces_[side] = surface;
  }
}

void AlignableObject::HideAlignmentSurfaces() {
  surfaceMaterial_ = nullptr;
  // Comes before the test for a holder, because the manager also switches colliders off for group
  // members whose surfaces are not shown.
  SetModelColliderState(true);
  if (!surfaceHolder_) return;
  // Switched off first, so the quads are inactive from here on, whenever the world carries out the
  // destruction. Emptying the holder lets the next call of ShowAlignmentSurfaces build anew.
  surfaceHolder_->SetActive(false);
  Owner().World().Destroy(std::exchange(surfaceHolder_, nullptr));
  alignmentSurfaces_ = {};
}

void AlignableObject::AlignmentSurfaceSelected(const SceneObject& surface) {
  for (const AlignableSurface* other : alignmentSurfaces_)
    if (other && &other->Owner() != &surface) other->Owner().SetActive(false);
}

void AlignableObject::AlignmentSurfaceDeselected() {
  for (const AlignableSurface* surface : alignmentSurfaces_)
    if (surface) surface->Owner().SetActive(true);
}

void AlignableObject::SetAlignmentSurfacesLockedState(std::shared_ptr<engine::Material> material) {
  surfaceMaterial_ = std::move(material);
  for (const AlignableSurface* surface : alignmentSurfaces_)
    if (surface) surface->GetSurfaceRenderer().SetSharedMaterial(surfaceMaterial_);
}

AlignableSurface* AlignableObject::Surface(AlignableSurfaceSide side) const {
  return alignmentSurfaces_[static_cast<int>(side)];
}

void AlignableObject::SetModelColliderState(bool isEnabled) {
  if (isEnabled) {
    // The list is emptied while it is walked, so switching on twice shows each mesh once. Entries
    // are tested because a mesh may have been destroyed in the meantime.
    for (engine::SceneObject* mesh : std::exchange(carriedMeshes_, {}))
      if (mesh) MeshVisibility::Show(*mesh, MeshVisibility::Carried);
    return;
  }
  for (const auto* collider : Owner().GetAllBelow<engine::MeshCollider>()) {
    if (collider->Owner().Layer() != engine::kCadModelLayer) continue;
    // Hidden under the reason Carried, and only that reason is taken back later. A mesh that is
    // hidden for another reason as well is not forced on.
    MeshVisibility::Hide(collider->Owner(), MeshVisibility::Carried);
    carriedMeshes_.emplace_back(&collider->Owner());
  }
}

// Snapping planes ---------------------------------------------------------------------------------------

void AlignableObject::DisablePlaneCollision() {
  // Cleared even if there is no holder, since CastRay goes by this flag and not by the plane
  // objects.
  hasPlaneCollision_ = false;
  if (!planeHolder_) return;
  planeHolder_->SetActive(false);
  Owner().World().Destroy(std::exchange(planeHolder_, nullptr));
  snappingSurfaces_ = {};
}

engine::Bounds AlignableObject::PlaneBounds() const {
  const Box box = WorldBox();
  // Each plane lies at the half size along its own axis and reaches twice the half size along the
  // other two, so the doubled box holds all six. The margin is the tolerance that CastRay allows.
  return BoundsAround(box.centre, box.rotation, kPlaneFactor * box.halfSize + kTouching);
}

std::optional<SnappingHit> AlignableObject::CastRay(const RayStruct& ray, float length) {
  if (!hasPlaneCollision_ || !Owner().IsActiveInHierarchy()) return {};
  const Box box = WorldBox();
  // In the box's own frame each plane is a constant value on one axis, which turns the test into
  // one division per side.
  const Quat toBox = glm::inverse(box.rotation);
  const Vec3 origin = toBox * (ray.Position - box.centre), direction = toBox * ray.Direction;

  std::optional<SnappingHit> nearest;
  for (int side = 0; side < kSideCount; ++side) {
    const int axis = AxisOfSide(side);
    if (std::abs(direction[axis]) < 1e-4f) continue;  // parallel
    // With a half size of 1 on x, an origin at x = -3 and a direction of +x, side 0 is met at 4
    // and side 1 at 2, so side 1 replaces side 0 as the nearest. Distances count in lengths of
    // ray.Direction and are metres only if that is a unit vector.
    const float distance = (DirectionOfSide(side)[axis] * box.halfSize[axis] - origin[axis]) / direction[axis];
    if (distance < -kTouching || distance > (nearest ? nearest->distance : length)) continue;
    Vec3 offCentre = glm::abs(origin + direction * distance);
    // The plane's own axis is left out, as rounding there could otherwise reject a hit on a box
    // that is flat along it.
    offCentre[axis] = 0;
    if (glm::any(glm::greaterThan(offCentre, kPlaneFactor * box.halfSize))) continue;
    const Vec3 outwards = box.rotation * DirectionOfSide(side);
    nearest = SnappingHit{.point = ray.Position + ray.Direction * distance,
                          .normal = glm::dot(outwards, ray.Direction) > 0 ? -outwards : outwards,
                          .distance = std::max(distance, 0.0f),
                          .object = this,
                          .side = side};
  }
  return nearest;
}

SceneObject* AlignableObject::SnappingPlane(int side) {
  // Planes are made one at a time, when first asked for, and kept until DisablePlaneCollision.
  // They hang below the owner and so move along with the model.
  if (snappingSurfaces_[side]) return snappingSurfaces_[side];
  const Box box = WorldBox();
  if (!planeHolder_) planeHolder_ = MakeHolder("SnappingPlaneHolder", box);
  SceneObject* plane = AlignmentSnappingManager::Instance->GetSnappingPlane().Make(planeHolder_);
  plane->SetLocalPose(DirectionOfSide(side) * (box.halfSize + kClearance), RotationOfSide(side));
  plane->SetLocalScale(Vec3(kPlaneFactor * FaceSize(side, box.halfSize), 1));
  snappingSurfaces_[side] = plane;
  return plane;
}

}  // namespace brindlow
