#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/SceneObject.h"
#include "layoutmodel/package/LayoutComponent.h"
#include "pathanalysis/analysis/CMAState.h"
#include "shell/Property.h"

namespace brindlow {

class ComponentInstance;
class ComponentManipulationAnalysisManager;
class GhostVisuals;
class PathAnalysisTargetDetailsRow;
class PathAnalysisTransformTracker;

// On a component while it is a target of motion analysis. Its end pose is where it stood when it was picked: a ghost
// waits there, and it snaps onto the ghost when it is let go nearby. The other members of its group are its siblings,
// which follow it and share its state.
class AnalysisTargetComponent : public engine::Component {
 public:
  static constexpr float kSnapDegrees = 30;  // the tolerance for snapping, if the rotation must match

  void Initialise(ComponentManipulationAnalysisManager& manager, ComponentInstance& component);
  void InitialiseAsMainTargetGroupedSibling(ComponentManipulationAnalysisManager& manager, ComponentInstance& component,
                                            AnalysisTargetComponent& master);
  void Deinitialise();  // restores the component and destroys this

  ComponentInstance* LinkedComponent() const { return component_; }
  std::string Name() const;
  bool IsMasterComponent() const { return !master_; }
  AnalysisTargetComponent& Master() { return master_ ? *master_ : *this; }
  const AnalysisTargetComponent& Master() const { return master_ ? *master_ : *this; }

  bool IsCurrentTarget() const { return Master().isCurrentTarget_; }
  void SetIsCurrentTarget(bool isCurrent);  // a current target is movable, whatever its lock
  bool IsBeingManipulated() const { return Master().isBeingManipulated_; }
  bool CanBeGrabbed() const;
  void SetCMAState(CMAState state);

  // After SetToEnd these are true until the component is moved, even if its pose was rounded.
  bool IsAtEndPosition() const;
  bool IsAtEndRotation() const;
  bool IsAtEndPositionAndRotation() const { return Master().IsAtEndPosition() && Master().IsAtEndRotation(); }

  void CaptureAnalysisStartValues();
  void SetToStart(bool clearStartValues);
  void SetToEnd();
  bool WithinTargetGhostBounds();
  void SnapToGhost();  // also ends the recording of its path

  void UpdateGhostVisualsActiveState();
  void UpdateOutlineEffect();

  PathAnalysisTargetDetailsRow* LinkedDisplayRow() const;
  void SetLinkedDisplayRowEntry(PathAnalysisTargetDetailsRow* row);  // destroyed with this
  void SetLinkedPathAnalysisTransformTracker(PathAnalysisTransformTracker* tracker);

  PROPERTY(bool, RotationIsRequired)

  // No caller yet.
  bool HasControlledGroupSiblings() const { return !siblings_.empty(); }
  void SetPositionAndRotation(engine::Vec3 position, engine::Vec3 rotationDegrees);

 protected:
  void OnDestroy() override;

 private:
  struct AnglePose {  // in the world
    engine::Vec3 position{0}, degrees{0};
  };

  void BaseInitialise(ComponentManipulationAnalysisManager& manager, ComponentInstance& component);
  std::vector<AnalysisTargetComponent*> Siblings() const;
  engine::Pose PresentPose() const { return {Owner().Position(), Owner().Rotation()}; }
  void Place(const engine::Pose& pose);
  void OnTrackingStateChanged(ComponentInstance* component, bool isTracking);
  void SetIsBeingManipulated(bool isManipulated);
  engine::Routine CheckSnap();
  void UpdateMovedStatus();
  void ShowMovedOutline();

  engine::Ref<ComponentManipulationAnalysisManager> manager_;
  engine::Ref<ComponentInstance> component_;
  engine::Ref<AnalysisTargetComponent> master_;
  std::vector<engine::Ref<AnalysisTargetComponent>> siblings_;
  engine::Ref<GhostVisuals> ghost_;
  engine::Ref<PathAnalysisTransformTracker> tracker_;
  engine::Ref<PathAnalysisTargetDetailsRow> row_;

  LayoutComponent::ComponentType previousType_ = LayoutComponent::ComponentType::Movable;
  std::optional<engine::Pose> start_;
  engine::Pose end_;
  AnglePose endAsRead_;  // the pose that was read back after the last SetToEnd
  CMAState state_ = CMAState::SelectComponent;
  bool isCurrentTarget_ = false;
  bool isBeingManipulated_ = false;
};

}  // namespace brindlow
