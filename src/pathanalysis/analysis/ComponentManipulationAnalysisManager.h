#pragma once

#include <memory>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "layout/editing/ILayoutTool.h"
#include "layoutmodel/IGrabFilter.h"
#include "pathanalysis/analysis/CMAState.h"
#include "pathanalysis/setup/SetUpMode.h"

namespace brindlow {

class AnalysisTargetComponent;
class PathAnalysisManager;

// Component manipulation analysis (CMA), "motion analysis" on the panel: the user picks components, moves them to a
// start position, and then moves them back to their places in the layout. This can be repeated, and recorded.
class ComponentManipulationAnalysisManager : public engine::Component, public ILayoutTool, public IGrabFilter {
  RECORD(ComponentManipulationAnalysisManager);

 public:
  static inline engine::Ref<ComponentManipulationAnalysisManager> Instance;
  using Targets = std::vector<engine::Ref<AnalysisTargetComponent>>;

  float TargetOutlineWidth = 5;
  engine::Color TargetOutlineColor{0, 1, 1, 1};
  engine::Color TargetOutlineUnmovedColor{1, 0, 0, 1};
  engine::Color TargetOutlineMovedColor{0, 1, 0, 1};
  std::shared_ptr<ControllerTooltipMessage> PartSelectTooltip;

  engine::Event<bool> InCMAModeStatusChanged;
  engine::Event<CMAState> CurrentCMAStateChanged;
  engine::Event<const Targets&> CurrentAnalysisTargetComponentsChanged;
  engine::Event<AnalysisTargetComponent*> CurrentAnalysisTargetComponentHasMoved;
  engine::Event<bool> ValidAnalysisTargetComponentsStateChanged;  // whether there are targets now

  void EnsureInstance() { Instance = this; }
  void Initialise();  // once

  static bool EndPathAnalysisRecordingOnCMACompletion();  // kept in the user's preferences
  static void SetEndPathAnalysisRecordingOnCMACompletion(bool ends);

  bool InCMAMode() const { return inCMAMode_; }
  void EnterCMAMode();
  void ExitCMAMode();  // every target returns to its place; the state keeps its value
  CMAState CurrentCMAState() const { return state_; }
  void SetCurrentState(CMAState state);

  const Targets& CurrentAnalysisTargets() const { return targets_; }  // without the other members of their groups
  bool AllTargetsAtEndPositionAndRotation() const;
  bool AnyTargetsAtEndPositionAndRotation() const;

  void SetLayoutPartSelectEnabled(bool enabled);
  // Makes it a target, or drops the target that it is or whose group it belongs to.
  void ComponentPartSelected(ComponentInstance& component) override;
  void ClearCurrentAnalysisTargets();  // and back to picking
  void ResetAnalysisTargetsPositions();
  void ConfirmAnalysisTargetsStartPositions();
  void ReturnToEditStartPositionMode();
  void UsePathAnalysisRequested();
  void RestartCurrentAttempt();
  void UserBackedOutOfPathAnalysisStartRecording() { RestartCurrentAttempt(); }
  void UserBackedOutFromCompletedCMARecording() { RestartCurrentAttempt(); }
  void UserCancelledRecording();  // the next one begins at the confirmed start again

  SetUpMode& BorrowedTargets() { return mode_; }

  void NotifyAnalysisTargetHasMoved(AnalysisTargetComponent* target);
  void SetMotionAnalysisSuccessfullyCompleted();  // at the end of the frame, unless the state changes first

  // Only targets can be grabbed in this mode, but anything can be picked to become one.
  bool CanBeGrabbed(const engine::SceneObject& focused) const override;
  std::shared_ptr<ControllerTooltipMessage> PartSelectTooltipMessage() const override { return PartSelectTooltip; }

 protected:
  void OnWake() override { EnsureInstance(); }
  void OnStart() override { Initialise(); }
  void OnDestroy() override { ExitCMAMode(); }

 private:
  bool IsTarget(const AnalysisTargetComponent* target) const;
  std::vector<AnalysisTargetComponent*> LiveTargets() const;
  void DeinitialiseAnalysisTargetComponents();
  void AnnounceTargets();
  void SetGrabModeToggleVisibility(bool isVisible) const;
  engine::Routine AnnounceCompletion();

  engine::Ref<PathAnalysisManager> pathAnalysisManager_;
  SetUpMode mode_;
  CMAState state_ = CMAState::NotInCMAMode;
  Targets targets_;
  engine::RoutineHandle completion_;
  bool hasValidTargets_ = false;
  bool inCMAMode_ = false;
  bool hasInitialised_ = false;
};

}  // namespace brindlow
