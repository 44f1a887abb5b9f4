#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/core/SceneObject.h"
#include "layout/alignment/AlignableSurfaceSide.h"

namespace engine {
class Material;
class MeshCollider;
}  // namespace engine

namespace brindlow {

class AlignableObject;
class AlignableSurface;
class ComponentInstance;
class MeshNodeViewModel;

// Where a face ray meets a snapping plane.
struct SnappingHit {
  engine::Vec3 point{0};
  engine::Vec3 normal{0};  // towards where the ray came from
  float distance = 0;
  engine::Ref<AlignableObject> object;
  int side = 0;
};

// The box of a model in a layout, on the object below its container. Each face has an alignment surface, which the
// user picks, and a snapping plane of twice its size, which the face rays of other models hit. A layout has thousands
// of models, so the scene objects for both exist only while they are shown.
class AlignableObject : public engine::Component {
 public:
  // The box is that of the object's mesh node; a figure's follows its pose. Registers with both managers.
  void GenerateAlignmentSurfaces();
  // For a group: a box of this size around the object's origin, without snapping planes and registered nowhere.
  void GenerateAlignmentSurfaces(const engine::Bounds& alignmentBounds);

  // Alignment surfaces --------------------------------------------------------------------------------
  void ShowAlignmentSurfaces();  // and lets rays pass through the model
  void HideAlignmentSurfaces();
  void AlignmentSurfaceSelected(const engine::SceneObject& surface);  // hides the other five
  void AlignmentSurfaceDeselected();
  void SetAlignmentSurfacesLockedState(std::shared_ptr<engine::Material> material);  // also before they are shown
  AlignableSurface* Surface(AlignableSurfaceSide side) const;                        // none while hidden
  // Switching on leaves colliders off that were off before, such as those of hidden parts.
  void SetModelColliderState(bool isEnabled);

  // Snapping planes -----------------------------------------------------------------------------------
  void EnablePlaneCollision() { hasPlaneCollision_ = true; }
  void DisablePlaneCollision();                                            // also ends their highlights
  std::optional<SnappingHit> CastRay(const RayStruct& ray, float length);  // planes are hit from both sides
  engine::SceneObject* SnappingPlane(int side);  // to highlight it: its renderer is off at first
  engine::Bounds PlaneBounds() const;            // in the world, around all six

  // Faces, in the world -------------------------------------------------------------------------------
  FaceRays GetRays() const;  // from the centres, outwards
  RayStruct GetRay(int side) const { return GetRays()[side]; }
  engine::Vec3 GetPositionOfSide(int side) const { return GetRay(side).Position; }
  int SideFacing(engine::Vec3 direction) const;
  engine::Vec3 WorldSize() const { return 2.0f * WorldBox().halfSize; }  // along its own axes
  engine::Bounds WorldBounds() const;
  engine::Vec3 UpAxis() const;  // what points up while the model stands upright

  AlignedSides& GetAlignedSides() { return currentAlignedSides_; }
  void AddAlignedSide(int side) { currentAlignedSides_[side] = true; }
  void RemoveAlignedSide(int side) { currentAlignedSides_[side] = false; }
  void RemoveAlignedSides() { currentAlignedSides_ = {}; }
  bool CurrentlyAligned() const { return currentAlignedSides_ != AlignedSides{}; }
  bool Rotateable() const;  // at most its top and bottom are aligned

  MeshNodeViewModel* GetMeshNodeViewModel() const;
  ComponentInstance* GetComponentInstance() const;  // of its container; none for a group or a scenery

  // No caller yet.
  void SetAlignableCollidersState(bool isEnabled) { SetModelColliderState(isEnabled); }
  std::array<engine::Vec3, kSideCount> GetPositionOfSides() const;
  engine::Vec3 GetModelCentre() const { return WorldBox().centre; }

 protected:
  void OnDestroy() override;

 private:
  struct Box {
    engine::Vec3 centre;
    engine::Quat rotation;
    engine::Vec3 halfSize;
  };
  Box WorldBox() const;
  engine::SceneObject* MakeHolder(const char* name, const Box& box) const;

  std::optional<engine::Vec3> groupHalfSize_;
  engine::Ref<engine::SceneObject> surfaceHolder_, planeHolder_;
  std::array<engine::Ref<AlignableSurface>, kSideCount> alignmentSurfaces_;
  std::array<engine::Ref<engine::SceneObject>, kSideCount> snappingSurfaces_;
  std::shared_ptr<engine::Material> surfaceMaterial_;  // none: the template's
  std::vector<engine::Ref<engine::SceneObject>>
      carriedMeshes_;  // whose colliders SetModelColliderState has switched off
  AlignedSides currentAlignedSides_{};
  bool hasPlaneCollision_ = false;
  bool isRegistered_ = false;
};

}  // namespace brindlow
