#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Event.h"
#include "engine/data/Guid.h"
#include "layoutmodel/components/IManipulatable.h"
#include "layoutmodel/components/LayoutModelInstance.h"
#include "layoutmodel/constraints/IConstrainable.h"

namespace engine {
class Material;
class MeshRenderer;
}  // namespace engine

namespace brindlow {

class AlternativeComponentModel;
class GhostVisuals;
class GrabBehaviour;
class LayoutComponent;
class MeshNodeViewModel;
class OriginalComponentModel;
class SceneryAssembly;
class SingleMoveAction;

// On the container of a model placed in a layout, and on each part that is handled on its own: its identity, the
// pose it started with, its bounding box and its snap ghost. It publishes its moves in a session.
class ComponentInstance : public LayoutModelInstance, public IManipulatable, public IConstrainable {
 public:
  static constexpr float UPDATE_TIME = 0.5f;  // seconds between pose messages while it is held
  static constexpr float SNAP_RANGE_DIVIDER = 2;
  static constexpr std::string_view BOX_NAME = "<BoundingBox>";
  static constexpr std::string_view kGuideAssemblyTag = "GuideAssembly";  // on the assemblies of a guide

  // Adds one that takes the object's present pose as its start, also while the object is inactive.
  static ComponentInstance* AddTo(engine::SceneObject& object);
  // The instance of a part of the model `root`, made when it has none. It has no id until one is assigned.
  static ComponentInstance* EnsureComponentInstance(engine::SceneObject& meshNode, engine::SceneObject& root);

  engine::Event<> PoseChanged;  // by SetTransform, SetLocalPose or a step of the animation

  engine::Ref<engine::SceneObject> RootTransform;            // given to EnsureComponentInstance
  engine::Ref<engine::SceneObject> OriginalParentTransform;  // poses are published and saved relative to it
  // The scenery's node whose detailed model this is. A detail gets a new id each time it is loaded, so its place is
  // stored as the node's.
  engine::Ref<engine::SceneObject> DetailOf;
  std::vector<engine::Ref<GrabBehaviour>> ActiveGrabBehaviours;  // the hands that hold it, the primary one first
  bool ForceComponentSave = false;                               // a split-off part is saved even when unmoved
  uint32_t PointCloudReadOneInEvery = 0;
  float PointCloudRoundColorToNearest = 0;

  // Identity --------------------------------------------------------------------------------------
  // Both register the instance, and do nothing if it already has an id.
  void SetReferences(int instanceId, engine::Guid modelId, std::shared_ptr<brindlow::CADFile> cadFile);
  void AssignInstanceId(std::optional<int> instanceId = {});  // for a part: splits it off, and publishes that

  engine::Guid ModelId() const { return modelId_; }
  const std::shared_ptr<brindlow::CADFile>& CADFile() const { return cadFile_; }
  std::shared_ptr<brindlow::CADFile> GetCADFile() const override { return cadFile_; }
  bool IsScenery() const override { return false; }  // also for a part of one
  MeshNodeViewModel* MeshNodeVM() const;
  LayoutComponent* LinkedLayoutData() const;  // none for a part
  SceneryAssembly* Scenery() const;           // that it is a part of, also while it is held
  // The names from below the layout root down to this object, separated by "|". Cached by the first call.
  const std::string& FullPath() const;
  // Of a detail: where the node would be if it had been moved in its stead.
  engine::Pose NodePose() const;
  engine::SceneObject* Object() const { return &Owner(); }
  engine::SceneObject* Transform() const override { return &Owner(); }

  const std::shared_ptr<TransformConstraints>& Constraints() const override { return constraints_; }
  void SetTransformConstraints(std::shared_ptr<TransformConstraints> constraints);  // null is ignored

  bool GuidesLockOn() const { return guidesLockOn_; }
  void SetGuidesLock(bool isLocked);  // also locks or unlocks its record
  // Scenery around a guide, not of its assembly.
  void SetGuidesLayoutModel(bool isLayoutModel) { guidesLayoutModel_ = isLayoutModel; }

  brindlow::OriginalComponentModel* OriginalComponentModel() const { return originalModel_; }
  brindlow::AlternativeComponentModel* AlternativeComponentModel() const { return alternativeModel_; }
  void SetOriginalComponentModelReference(brindlow::OriginalComponentModel* model);
  void SetAlternativeComponentModelReference(brindlow::AlternativeComponentModel* model);
  ComponentInstance& Original();  // the component that this alternative stands in for; else itself

  bool HasActiveGrabs() const;
  GrabBehaviour* GetOtherActiveGrabBehaviour(const GrabBehaviour* requester) const;

  // Pose (ComponentInstancePose.cpp) --------------------------------------------------------------------
  engine::Vec3 OriginalPosition() const { return originalPosition_; }
  engine::Quat OriginalRotation() const { return originalRotation_; }  // of a component: its model's axis rotation
  engine::Quat RotationUp() const override { return originalRotation_; }
  engine::Vec3 OriginalUp() const { return originalRotation_ * engine::kUp; }
  engine::Vec3 ModelUp() const { return Owner().Rotation() * -OriginalUp(); }
  engine::Pose LayoutPose() const;  // relative to OriginalParentTransform, whatever its parent is now
  engine::Pose Place() const;       // where it belongs: LayoutPose, unless an animation carries it. Undo returns to it
  void SetOriginalRotation(engine::Quat rotation) { originalRotation_ = rotation; }
  // Sets the pose of the snap ghost, to which resets return. OriginalRotation does not change.
  void UpdateStartingPositionAndRotation();
  void UpdateStartingPositionAndRotation(engine::Vec3 position, engine::Vec3 rotationDegrees);

  // These set the local pose and publish nothing.
  void SetTransform(engine::Vec3 position, engine::Vec3 rotationDegrees, bool isAnimating);
  void AnimateTo(const engine::Pose& pose);     // keeps the exact rotation, which Euler angles would round
  void SetLocalPose(const engine::Pose& pose);  // at once: a running animation ends, alternatives follow
  void SetWorldPose(const engine::Pose& pose);  // the same for a pose in the world
  void EndTransformAnimation();                 // jumps to its target

  void UpdateTransform();  // the presenter publishes the pose; the record counts as moved
  // Publishes the pose regularly, and once more when the last hand releases it.
  void SetTracking(bool isTracking, const GrabBehaviour* grabBehaviour = nullptr);
  void ManipulationStart(bool ignoreUndo) override;
  void ManipulationEnd() override;

  // Each ends with UpdateTransform. Those for scenery parts turn about the centre of the box.
  void ResetRotation();
  void ResetPosition();
  void ResetOriginalPositionRotation();
  void ResetToGhost();
  void ResetSceneryRotation(bool ghostReset);
  void ResetSceneryPosition();
  void ResetSceneryPositionAndRotation() { ResetOriginalPositionRotation(); }

  bool HasComponentMoved();  // ends a running animation first
  bool ShouldComponentBeSaved() { return HasComponentMoved() || ForceComponentSave; }

  // Bounding box (ComponentInstanceBox.cpp) ---------------------------------------------------------------
  // An instance without a mesh node has no box until SetBoundingBox is called. Until then its bounds are a point at its
  // origin.
  void BuildBounds(bool overrideBounds);
  void BuildCustomBounds();
  void RecalculateBounds();  // after parts below it were moved and its mesh node was measured again
  void SetBoundingBoxCentre(engine::Vec3 position, float scale);
  void SetBoundingBoxRotation(engine::Quat rotation);
  void SetBoundingBox(engine::Vec3 worldCentre, engine::Vec3 scale);
  void SetBoundingBox(const engine::Bounds& overrideBounds);
  void SetMissingComponentBounds(engine::Vec3 missingBounds) { bounds_ = missingBounds; }

  void ShowBoundingBox(std::shared_ptr<engine::Material> boxMaterial);  // unless a guide forbids moving it
  void HideBoundingBox();
  bool IsBoundingBoxShowing() const { return box_ && box_->IsActive(); }

  engine::SceneObject* BoundingBox() const { return box_; }
  engine::Vec3 Bounds() const override { return bounds_; }
  engine::Vec3 OriginalBounds() const override { return originalBounds_; }
  engine::Vec3 OriginalBoundsCentreOffset() const override { return originalBoundsCentreOffset_; }
  engine::Vec3 BoxCentre() const;  // in the component's own frame
  engine::Vec3 WorldCentre() const override;
  engine::Bounds BoundingBoxMeshBounds() const override;
  engine::Vec3 GetWorldBounds() const { return BoundingBoxMeshBounds().Size(); }
  engine::Vec3 GetLowerCentre() const;  // a millimetre above the middle of the lowest face

  // Snap ghost (ComponentInstanceGhost.cpp) ---------------------------------------------------------------
  void StartGhostsOnGrab();  // it shows at the starting pose once the component has left snapping range
  void StopGhosts();
  bool GhostCreated() const;  // and showing
  bool IsComponentInSnappingRange() const;

  // No caller yet.
  bool IsSwapComponentReferencePresent() const { return originalModel_ || alternativeModel_; }
  void SetLocalUp(engine::Vec3 up);
  void ResetSceneryToGhost() { ResetToGhost(); }
  void SetBoundingBoxGlobalPosition(engine::Vec3 position);
  void SetBoundingBoxGlobalRotation(engine::Quat rotation);
  engine::Vec3 GetWorldCentre() const { return WorldCentre(); }
  engine::Vec3 WorldBottomLeftCorner() const;

 protected:
  void OnWake() override { TakeStart(); }
  void OnDisable() override;
  void OnDestroy() override;

 private:
  static constexpr float kBoxMargin = 0.002f;

  void TakeStart();
  void AnnounceSplit() const;

  engine::Routine Animate();
  void FinishTransform();
  engine::Routine Track();
  void PublishPose();
  void MarkMoved() const;
  void SetLayoutPose(const engine::Pose& pose);
  void ResetTo(const engine::Pose& pose);

  engine::SceneObject& EnsureBox();
  engine::Vec3 BoxToWorld(engine::Vec3 point) const;
  void FitBoxToRenderers(engine::Quat boxRotation, float margin);

  void CreateGhostClone();
  void ShowGhost();
  engine::Routine CheckIfGhostShouldSpawn();

  engine::Guid modelId_;
  std::shared_ptr<brindlow::CADFile> cadFile_;
  mutable engine::Ref<MeshNodeViewModel> nodeVM_;
  mutable std::string fullPath_;
  std::shared_ptr<TransformConstraints> constraints_;  // none until the start is taken
  engine::Ref<brindlow::OriginalComponentModel> originalModel_;
  engine::Ref<brindlow::AlternativeComponentModel> alternativeModel_;
  bool guidesLockOn_ = false;
  bool guidesLayoutModel_ = false;

  engine::Vec3 originalPosition_{0};
  engine::Quat originalRotation_ = engine::kNoRotation;
  engine::Quat layoutStartingRotation_ = engine::kNoRotation;
  engine::Pose target_;  // of the animation
  bool isAnimating_ = false;
  bool isTracking_ = false;
  engine::RoutineHandle animation_, tracking_;
  std::shared_ptr<SingleMoveAction> undoAction_;  // of the manipulation in progress
  engine::Ref<engine::SceneObject> undoParent_;   // its poses are local to this

  engine::Ref<engine::SceneObject> box_;
  engine::Vec3 bounds_{0}, originalBounds_{0}, originalBoundsCentreOffset_{0};
  bool boundsBuilt_ = false;

  engine::Ref<GhostVisuals> ghostVisuals_;
  engine::RoutineHandle ghostCheck_;
};

}  // namespace brindlow
