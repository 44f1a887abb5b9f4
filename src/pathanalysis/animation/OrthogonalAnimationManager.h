#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/core/Event.h"
#include "engine/data/Record.h"
#include "engine/scene/Template.h"
#include "layout/editing/ILayoutTool.h"
#include "layoutmodel/IComponentPlaces.h"
#include "layoutmodel/IGrabFilter.h"
#include "layoutmodel/undo/MoveRecorder.h"
#include "pathanalysis/animation/OrthogonalAnimationComponent.h"
#include "pathanalysis/setup/SetUpMode.h"

namespace brindlow {

class OrthogonalAnimationManipulationHandler;
class PathAnalysisManager;

enum class OrthogAnimState {
  NotInOrthogAnimMode,
  InitialSelection,  // set up a new animation, or edit one
  SelectComponent,
  SetStartPosition,
  SelectEndPosition,
  OtherSettings,
  EndConfirmationMode,
  Edit,
};

// Leads through the set-up of a component's straight-line animation, keeps the finished ones and plays them.
// Recordings start them, so that paths can be recorded beside moving parts.
class OrthogonalAnimationManager : public engine::Component,
                                   public ILayoutTool,
                                   public IGrabFilter,
                                   public IComponentPlaces {
  RECORD(OrthogonalAnimationManager);

 public:
  static inline engine::Ref<OrthogonalAnimationManager> Instance;
  using Animation = OrthogonalAnimationComponent;

  engine::Event<Animation*, bool> CurrentOrthogonalAnimationEditTargetChanged;  // and whether it would be replaced
  engine::Event<Animation*> CurrentOrthogonalAnimationControlTargetChanged;
  engine::Event<bool> InOrthogonalAnimateModeStatusChanged;
  engine::Event<bool> ValidOrthogonalAnimationTargetComponentStateChanged;
  engine::Event<OrthogAnimState> CurrentOrthogonalAnimationStateChanged;
  engine::Event<Animation*> CurrentComponentPositionMoved;
  engine::Event<> ComponentDeleted;

  void Initialise();  // once
  bool InOrthogonalAnimationMode() const { return currentState_ != OrthogAnimState::NotInOrthogAnimMode; }
  OrthogAnimState OrthogonalAnimationState() const { return currentState_; }
  Animation* CurrentComponent() const { return currentComponent_; }  // being set up, or chosen for playback
  const std::vector<engine::Ref<Animation>>& ActiveOrthogonalAnimations() const { return activeOrthogonalAnimations_; }

  void EnterOrthogonalAnimationMode();  // the page sets the first state
  void ExitOrthogonalAnimationMode();   // drops an unfinished set-up; finished animations stay

  // Set-up. The steps expect a current component. -------------------------------------------------------
  void SetCurrentState(OrthogAnimState newState);
  void SetLayoutPartSelectEnabled(bool enabled);
  void ComponentPartSelected(ComponentInstance& component) override;
  std::shared_ptr<ControllerTooltipMessage> PartSelectTooltipMessage() const override { return partSelectTooltip_; }
  void ConfirmOrthogonalAnimationStartPosition();
  void ConfirmOrthogonalAnimationEndPosition();
  void ResetComponentPositionStartMode() { currentComponent_->ResetPositionStartSelectMode(); }
  void ResetComponentPositionEndMode();
  void SetComponentSpeed(float speed) { currentComponent_->SetSpeed(speed); }
  void SetComponentToStartOnPathStart(bool startOnPath) { currentComponent_->SetOnPathStart(startOnPath); }
  void CompleteAnimationSetup();

  void ClearComponent();          // none is current; an edit that was not completed is forgotten
  void ClearSelectedComponent();  // the user drops the set-up: a new animation is destroyed
  void DestroyComponent(Animation* component);
  void BackToModeSelect() { EnterState(OrthogAnimState::InitialSelection); }
  void BackToSelectComponent();
  void BackToStartSelect();
  void BackToEndSelect();

  // Playback ----------------------------------------------------------------------------------------
  void
  StartAnimations();  // all go to their starts; those that start with a recording play, but no target of an analysis
  // Their components stand in their places for the rest of this frame, in which the layout is collected for a save.
  void StandInPlaces();
  void PlayAllAnimations() { ForAll(&Animation::PlayAnimation); }
  void PauseAllAnimations() { ForAll(&Animation::PauseAnimation); }
  void AllAnimationsToStart() { ForAll(&Animation::SkipToStart); }
  void AllAnimationsToEnd() { ForAll(&Animation::SkipToEnd); }

  // The others do nothing once the chosen animation's component has been deleted.
  void ComponentToAnimateSelected(Animation* component);
  void PlayCurrentAnimation() { ForCurrent(&Animation::PlayAnimation); }
  void PauseCurrentAnimation() { ForCurrent(&Animation::PauseAnimation); }
  void CurrentAnimationToStart() { ForCurrent(&Animation::SkipToStart); }
  void CurrentAnimationToEnd() { ForCurrent(&Animation::SkipToEnd); }
  void CurrentAnimationSkipToSpecifiedTime(float value);
  void CurrentAnimationLoopToggled(bool shouldLoop);

  // Only the component that is being set up can be grabbed in this mode, but any can be picked for it.
  bool CanBeGrabbed(const engine::SceneObject& focused) const override;
  engine::Pose PlaceOf(const ComponentInstance& component) const override;

  // For the animations.
  SetUpMode& Borrowed() { return mode_; }
  void NotifyComponentMoved(Animation* component);
  void RemoveFromActiveAnimations(const Animation* component);
  engine::SceneObject& MakeSpeedGhost();

 protected:
  void OnWake() override;
  void OnStart() override { Initialise(); }
  void OnLateUpdate() override;
  void OnDestroy() override { ExitOrthogonalAnimationMode(); }

 private:
  void EnterState(OrthogAnimState state);  // without its preparations
  void BeginEncapsulateModel();
  void EndEncapsulateModel();
  void ForAll(void (Animation::*operation)());
  void ForCurrent(void (Animation::*operation)());
  void OnComponentRemoved(int instanceId);

  // Set in the scene.
  engine::Ref<OrthogonalAnimationManipulationHandler> manipulationHandler_;
  std::shared_ptr<engine::Template> ghostSpeedTransformTemplate_;
  std::shared_ptr<ControllerTooltipMessage> partSelectTooltip_;

  engine::Ref<PathAnalysisManager> paManager_;
  SetUpMode mode_;
  std::optional<MoveRecorder> moveToStart_;
  engine::Ref<Animation> currentComponent_;
  std::vector<engine::Ref<Animation>> activeOrthogonalAnimations_;  // without siblings
  OrthogAnimState currentState_ = OrthogAnimState::NotInOrthogAnimMode;
  bool hasInitialised_ = false;
  bool editingExistingComponent_ = false;
  bool editingFromList_ = false;
  bool areInPlaces_ = false;
};

}  // namespace brindlow
