#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Layers.h"
#include "engine/core/Routine.h"
#include "engine/data/Record.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "manipulation/box/ManipulationHandle.h"
#include "manipulation/box/RoomTransitionPause.h"

namespace brindlow {

class BoxGrab;
class IManipulationActionListener;
class ManipulationManager;
class MoveRecorder;
class SectionBoxUpdater;
class SectioningManager;

// What a manipulation box is to enclose.
struct BoxRequest {
  std::vector<engine::Ref<ComponentInstance>> manipulatables;  // none: the whole model
  bool recalculateSize = true;
  bool dropToFloorAvailable = false;
  bool clientRepresentation = false;        // shows another user's box: its handles don't react
  std::vector<engine::Vec3> transformData;  // that user's pose message, if one has come
  std::shared_ptr<TransformConstraints> constraints;
};

// The manipulation box: it encloses objects, and moves, turns and cuts them as its handles are dragged.
//
// The box root is the object that a grab moves: the model's holder, a part of a scenery, or an object that holds the
// boxed components meanwhile. The visuals follow an empty frame object below that root, but are not its children, so
// they are neither measured nor destroyed with a model.
class ManipulationHandler : public engine::Component {
  RECORD(ManipulationHandler);

 public:
  using HandleType = ManipulationHandle::HandleType;
  using Objects = std::vector<engine::Ref<engine::SceneObject>>;
  static constexpr float UPDATE_TIME = 0.5f;  // seconds between pose messages during a grab
  static constexpr float PADDING = 0.01f;
  static constexpr int kSectionPlaneCount = 6;

  ManipulationHandler();
  ~ManipulationHandler() override;

  // Boxing (ManipulationHandlerBuild.cpp) -----------------------------------------------------------------
  // Building takes a frame or more. Of the calls made meanwhile, only the last one is carried out afterwards.
  void EncapsulateModel(BoxRequest request);
  // If `defaultParentTransform` is given, the box around the whole model moves that object from now on.
  virtual void DisableManipulationBox(engine::SceneObject* defaultParentTransform = nullptr);
  void ClearHandlerVariables();  // returns the objects to their parents and ends sectioning

  const std::vector<engine::Ref<ComponentInstance>>& ActiveObjects() const { return currentManipulatables_; }
  bool DetermineActiveObject(const IManipulatable* manipulatable) const;
  bool ProcessingEncapsulate() const { return processingEncapsulate_; }
  bool SetupComplete() const { return setupComplete_; }
  bool HasRootManipulationBoxChanged() const;  // parts were split off the root model, or moved, since it was boxed
  brindlow::SectionBoxUpdater* SectionBoxUpdater() const { return sectionBoxUpdater_; }

  // Grabbing ------------------------------------------------------------------------------------------
  virtual void HandleManipulationBegun(HandleType handleType, ManipulationHandle* handle);
  void HandleManipulationEnded();  // does nothing without a grab
  bool NavigationDisabled() const { return currentActiveHandleType_ == HandleType::Position; }
  void OnConstraintChange(std::shared_ptr<TransformConstraints> newConstraints);
  // Shows a section plane at a local position that the presenter sent. An index below 0 hides all.
  void NetworkedSectioningPlaneMovement(int index, engine::Vec3 position);

  // No caller yet.
  bool IsEncapsulatingCollapsedDesignReview() const { return encapsulatedCollapsedDesignReview_; }
  bool HasBoundsSizeChanged(ComponentInstance& manipulatable);

 protected:
  void OnWake() override;
  void OnUpdate() override;
  void OnLateUpdate() override;
  void OnDestroy() override;

  engine::Ref<engine::SceneObject> manipulationBoxVisuals_;
  engine::Ref<engine::SceneObject> manipulationBoxRoot_;
  Objects orthogonalPosXHandles_, orthogonalPosYHandles_, orthogonalPosZHandles_;

 private:
  struct DisassembledComponentStruct {
    int InstanceID;
    engine::Vec3 LocalPosition;
    engine::Quat LocalRotation;
  };

  engine::Routine MonitorEncapsulateModel(BoxRequest request);
  engine::Task<std::optional<engine::Vec3>> FrameWholeModel();
  engine::Vec3 FrameSceneryPart(ComponentInstance& part, const BoxRequest& request);
  engine::Vec3 FrameComponents(const BoxRequest& request);
  void HangFrameBelow(engine::SceneObject& root);
  void Resize(engine::Vec3 bounds);
  void PlaceSectionPlanes(engine::Vec3 extents);
  void PublishBox() const;
  void ShowBox(const BoxRequest& request);
  void FinishBuild();
  void RecordCurrentDesignReviewDisassembledComponents();

  std::unique_ptr<BoxGrab> MakeGrab(const ManipulationHandle* handle);
  engine::Vec3 BoxedSize() const;  // of what it encloses, in the world
  void BeginFreeMove();
  void EndFreeMove();
  void OpenUndoRecord();
  void ReleaseSectionPlane();
  void PublishSectionPlane() const;
  void PublishPose() const;
  void SetHandlesLocked(bool isLocked, const ManipulationHandle* grabbed);
  void FollowFrame();
  engine::Vec3 PointerPosition() const;
  static IManipulationActionListener* Listener();

  engine::Ref<ManipulationManager> manipulationManager_;
  engine::Ref<SectioningManager> sectioningManager_;
  engine::Ref<brindlow::SectionBoxUpdater> sectionBoxUpdater_;
  engine::Ref<engine::SceneObject> modelHolder_;
  engine::Ref<engine::SceneObject> boundsBox_, boxHandle_, sectioningBox_, floorIndicator_;
  Objects rotateXHandles_, rotateYHandles_, rotateZHandles_, freeRotateHandles_, sectioningHandles_, sectionPlanes_;
  engine::LayerMask layerMask_;  // of surfaces
  std::vector<engine::Ref<ManipulationHandle>> manipulationHandles_;

  engine::Ref<engine::SceneObject> frame_, manipulatableRoot_;
  std::vector<engine::Ref<ComponentInstance>> currentManipulatables_;
  Objects currentManipulatablesParents_;  // empty unless they are children of manipulatableRoot_
  std::shared_ptr<TransformConstraints> currentConstraints_;
  std::vector<DisassembledComponentStruct> currentDesignReviewDisassembledComponents_;
  std::function<void()> delayedProcessAction_;
  engine::Vec3 currentBoundingBoxSize_{0};
  bool processingEncapsulate_ = false;
  bool setupComplete_ = false;
  bool encapsulatedCollapsedDesignReview_ = false;
  bool dropToFloorAvailable_ = true;
  bool isSceneryAssy_ = false;

  HandleType currentActiveHandleType_ = HandleType::None;
  std::unique_ptr<BoxGrab> grab_;
  std::unique_ptr<MoveRecorder> undoRecord_;
  RoomTransitionPause roomTransitionPause_;
  float pointerDistance_ = 0;
  double nextPoseMessage_ = 0;
  float quarterTurn_ = 0;  // degrees; a press in the thumbstick's dead zone repeats it
  std::optional<int> currentSectionPlane_;
};

}  // namespace brindlow
