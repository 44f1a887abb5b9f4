#pragma once

#include "guides/objects/GuidesObject.h"
#include "guides/objects/IGuideSelectable.h"

namespace brindlow {

// A guide object that the operator points out or moves into place: a component, an assembly node or a node group.
// Its ghosts on a step form a path. Released on the first one it snaps there, and the next becomes its target.
class GhostParent : public GuidesObject, public IGuideSelectable {
 public:
  static constexpr float MIN_AUTOMOVE_TRAVEL_TIME = 2, MAX_AUTOMOVE_TRAVEL_TIME = 5;  // seconds
  static constexpr float DISTANCE_FOR_MIN_TIME = 0.01f, DISTANCE_FOR_MAX_TIME = 5;    // metres

  MeshNodeViewModel* MeshNode() const { return meshNode_; }

  // Ghosts --------------------------------------------------------------------------------------------
  const std::vector<engine::Ref<GuidesGhost>>& GhostsThisStep() const { return ghostsThisStep_; }
  bool HasGhost() const { return !ghostsThisStep_.empty(); }
  GuidesGhost* LastGhost() const;
  GuidesGhost* TargetGhost() const { return targetGhost_; }
  void SetTargetGhost(GuidesGhost* ghost);
  // An author's new ghost is shown at once; any other waits for its ShowFromData.
  virtual GuidesGhost* CreateGhost(bool newGhost);
  void AddToGhostsThisStep(GuidesGhost& ghost);
  void RemoveFromGhostsThisStep(GuidesGhost& ghost);
  void DeleteGhost(GuidesGhost& ghost);  // with its tool activator
  void DeleteGhosts();
  void ClearGhosts();             // leaves their records alone
  void DeleteGhostsOnAllSteps();  // with their records and tool activators
  void CopyGhostPosition();       // the next step begins where the last ghost stands
  // While the part is assembled or in a group, its step record keeps the ghosts, and nobody is asked for their tools.
  void PutGhostsAway();
  void BringGhostsBack();
  void UpdateToolActivators();       // of its ghosts on the open step
  void CreateGhostOnPreviousStep();  // the previous step ends where this one begins

  // Reaching them -------------------------------------------------------------------------------------
  void OnGrabStateChanged(bool isGrabbed, GhostParent* grabbed);  // a release may snap, at the end of the frame
  // It touches its target, and is turned less than 30 degrees from it. At a desk one that was
  // moved may be 10 cm before or behind it.
  bool WithinTargetGhostBounds() const;
  virtual void SnapToGhost();
  bool FinalPositionReached() const { return finalPositionReached_; }  // on this visit of the step
  void SetAsAutoMover(bool isAutoMover);
  // Glides onto its target. `triggerOthers` also starts the assembly's other auto-movers, if the step links them.
  void ActivateAutoMove(bool triggerOthers);
  bool IsMovingTo(const GuidesGhost& ghost) const;  // by itself

  // Selection -----------------------------------------------------------------------------------------
  bool SelectionRequired() const override { return selectionRequired_; }
  bool CanBeSelected() const override { return canBeSelected_; }
  void Select() override;
  void SetSelectionRequirement(bool required, bool updateData) override;

  void UnloadAStep(engine::Guid stepId) override;
  void SaveData(engine::Guid stepId) override { SavePose(stepId); }
  // The open step has no pose for it, and its author has given it none: trainees may find it elsewhere.
  bool StandsWhereItWasLeft() const;
  void CopyToPreviousSteps() override;
  void CopyToFutureSteps() override;
  void Delete() override;

  // No caller yet.
  bool CanBeActivated() const { return canBeActivated_; }

 protected:
  void OnWake() override;
  void OnDestroy() override;

  virtual MeshNodeViewModel* LabelledNode() const { return meshNode_; }
  virtual GuideAssembly* OwningAssembly() const { return nullptr; }
  virtual void OnFinalPositionReached() {}
  void LoadPoseIfStored(engine::Guid stepId);  // a stored position of zero means that there is none
  void LoadGhosts(engine::Guid stepId);        // with any, the object is shown even if it is stored as hidden
  void FinishStepLoad(engine::Guid stepId);
  // A new node or group shows from its assembly's first step on, and has stood where it stands now.
  void FillStepsOfNewNode(GuideAssemblyNode* topNode);
  void LoadConstraints(engine::SceneObject* parent, bool useLocalPositions);

  engine::Ref<MeshNodeViewModel> meshNode_;
  std::optional<engine::Pose> leftAt_;  // by the step before; none once the open step has a pose of its own
  bool selectionRequired_ = false;

 private:
  void LoadPoseOfStepsBefore();
  engine::Routine CheckSnap();
  engine::Routine MoveTo(engine::Vec3 position, engine::Quat rotation);
  void TriggerLinkedAutoMovers();
  void ShowSelectionLabel();

  std::vector<engine::Ref<GuidesGhost>> ghostsThisStep_;
  engine::Ref<GuidesGhost> targetGhost_;
  engine::RoutineHandle autoMove_, snapCheck_;
  engine::Vec3 takenAt_{0};  // by a hand
  bool canBeActivated_ = false;
  bool finalPositionReached_ = false;
  bool canBeSelected_ = false;
};

}  // namespace brindlow
