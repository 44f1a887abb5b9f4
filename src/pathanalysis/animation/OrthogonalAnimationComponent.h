#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"

namespace engine {
class Sprite;
}

namespace brindlow {

class ComponentInstance;
class GhostVisuals;
class OrthogonalAnimationManager;

// Moves its layout component along a straight line, once or in a loop, and shows ghosts and lines during the set-up.
// The start is the component's place in the layout: whoever moves the component moves the animation along. The other
// members of the component's group get one each, as siblings: all operations but the last three are passed on to them.
// Animations are not saved.
class OrthogonalAnimationComponent : public engine::Component {
 public:
  static constexpr float kDefaultSpeed = 0.5f;  // metres a second
  using Siblings = std::vector<engine::Ref<OrthogonalAnimationComponent>>;

  engine::Event<float> OnTimeElapsedUpdated;  // the progress; above 1 on the last step

  // It owns `speedGhost`, a hidden object with a LineRenderer for the way from start to end.
  void Initialise(OrthogonalAnimationManager& manager, ComponentInstance& linkedComponent,
                  engine::SceneObject& speedGhost);

  ComponentInstance* LinkedComponent() const { return componentInstance_; }
  std::vector<ComponentInstance*> Components() const;  // with the other members of its group
  std::shared_ptr<engine::Sprite> LinkedComponentThumbnail() const;
  std::string LinkedComponentName() const;
  bool IsSibling() const { return MasterSibling() != nullptr; }
  OrthogonalAnimationComponent* MasterSibling() const { return masterSibling_; }
  const Siblings& GroupedSiblings() const { return controlledGroupSiblings_; }

  engine::Vec3 StartPosition() const { return ToWorld(run_.StartPosition); }
  engine::Vec3 EndPosition() const { return ToWorld(run_.EndPosition); }
  float TargetTime() const { return run_.TargetTime; }  // seconds for one run
  bool StartOnPathStart() const { return startOnPathStart_; }
  bool ShouldLoop() const { return shouldLoop_; }
  bool FinishedSetup() const { return finishedSetup_; }
  bool IsBeingManipulated() const { return (IsSibling() ? MasterSibling() : this)->isBeingManipulated_; }
  // Of its component in the layout, once finished: the start, or where somebody has moved it since.
  engine::Pose Place() const;
  bool IsCurrentPositionStartPosition() const;
  bool IsCurrentPositionOriginalPosition() const;  // where it stood when the set-up began

  // Set-up ------------------------------------------------------------------------------------------
  void StartAnimationSetup();
  void SetStartPosition();              // where it stands now; a ghost stays there
  void SetEndPosition();                // where it stands now; it returns to the start, and the speed ghost runs
  void SetSpeed(float translateSpeed);  // ignored unless it is finite and above 0
  void SetOnPathStart(bool startOnPath);
  void FinishSetup();
  void ResetToPreviousValues();  // of the last finished set-up
  void ResetPositionStartSelectMode();
  void ResetPositionEndSelectMode();
  void SetComponentSelected(bool selected);
  void CreateGhosts();
  void DestroyGhosts();
  void DestroySpeedGhost();

  // Playback ----------------------------------------------------------------------------------------
  void PlayAnimation();  // does nothing while the component is held
  void PauseAnimation();
  void SkipToStart();
  void SkipToEnd();
  void SkipToSpecifiedValue(float value);  // 0 to 1; pauses
  void SetLooping(bool shouldLoop);
  void SetIsBeingManipulated(bool isBeingManipulated);  // a grab stops the animation
  // For a layout save: the component stands in its place until StandOnWay, and the others in a session see nothing.
  void StandInPlace();
  void StandOnWay();
  void ReturnSiblings();  // to their starts

  void CreateGhostClone();
  void DestroyGhostClone();
  void UpdateSlider() const { OnTimeElapsedUpdated(Progress()); }

  // No caller yet.
  bool HasControlledGroupSiblings() const { return !controlledGroupSiblings_.empty(); }

 protected:
  void OnDisable() override { moving_ = false; }
  void OnDestroy() override;

 private:
  struct EditComponentSavedValues {  // positions in the layout
    engine::Vec3 StartPosition{0}, EndPosition{0};
    float TargetTime = 0;
  };

  void BaseInitialise(OrthogonalAnimationManager& manager, ComponentInstance& linkedComponent,
                      engine::SceneObject& speedGhost);
  void EstablishGroupSiblings();
  std::vector<OrthogonalAnimationComponent*> Group();  // this, then its siblings
  void OnComponentInstanceIsTrackingStateChanged(ComponentInstance* component, bool isTracking);
  void ComponentMoved();

  float Progress() const { return run_.TargetTime > 0 ? timeElapsed_ / run_.TargetTime : 1; }
  engine::Vec3 PositionNow() const;
  engine::Vec3 ToWorld(engine::Vec3 positionInLayout) const;
  bool HasBeenMoved(const engine::Pose& poseNow) const;
  void FollowMoves();
  void PlaceAt(engine::Vec3 position);
  void MoveTo(engine::Vec3 position);
  void PutDownAt(engine::Vec3 position);
  void Stop();
  void ShowRun();
  engine::Routine Animate();
  engine::Routine ShowSpeedGhost();

  engine::Ref<OrthogonalAnimationManager> manager_;
  engine::Ref<ComponentInstance> componentInstance_;
  engine::Ref<OrthogonalAnimationComponent> masterSibling_;
  Siblings controlledGroupSiblings_;
  engine::Ref<GhostVisuals> ghostVisuals_;
  engine::Ref<engine::SceneObject> ghostSpeedTransform_;

  EditComponentSavedValues run_{.TargetTime = 0.5f}, editValues_;
  engine::Pose placed_;    // where it was put last, in the layout
  float timeElapsed_ = 0;  // of the animation, or during the set-up of the speed ghost
  engine::RoutineHandle animation_, speedGhostRun_;
  bool moving_ = false;
  bool isBeingManipulated_ = false;
  bool standsInPlace_ = false;
  bool startOnPathStart_ = true;
  bool shouldLoop_ = true;
  bool finishedSetup_ = false;
};

}  // namespace brindlow
