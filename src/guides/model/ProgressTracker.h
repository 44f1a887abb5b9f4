#pragma once

#include <unordered_set>
#include <vector>

#include "engine/core/Ref.h"
#include "guides/model/GuideReport.h"

namespace brindlow {

class GuideAssembly;
class GuidesGhost;
class IGuideSelectable;
class ToolActivator;

// Collects what the current step requires of the trainee, decides whether it is complete, and keeps what was completed
// and failed in a run for its grade.
class ProgressTracker : public engine::Object {
 public:
  ProgressTracker();

  // Guide objects register while they load a step.
  void AddToGhostsThisStep(GuidesGhost& ghost);
  void RemoveFromGhostsThisStep(GuidesGhost& ghost);
  void GhostReached(GuidesGhost& ghost);  // counts as done, also when it has been destroyed
  void AddToToolActivatorsThisStep(ToolActivator& activator);
  void RemoveFromToolActivatorsThisStep(ToolActivator& activator);
  void AddToSelectionRequirementsThisStep(IGuideSelectable& selectable);  // listed once

  // In the order of registration, without those that have been destroyed since.
  std::vector<GuidesGhost*> GhostsThisStep() const;
  std::vector<ToolActivator*> ToolActivatorsThisStep() const;
  std::vector<IGuideSelectable*> SelectionsThisStep() const;

  // How many are done. Ghosts that need a tool aren't counted: their activators are.
  int GhostsRequiredThisStep() const;  // done or not
  int GhostsHitThisStep() const;
  int ToolActivatorsHitThisStep() const;
  int SelectionsHitThisStep() const;

  // The tool-driven ghosts that the assembly's nodes and groups are to reach next.
  std::vector<GuidesGhost*> GetOtherAutomoversInAssembly(const GuideAssembly& assembly) const;

  bool StepComplete() const { return stepComplete_; }
  void SetStepComplete(bool isComplete) { stepComplete_ = isComplete; }
  bool CurrentStepFailed() const { return currentStepFailed_; }
  void CheckStepComplete();               // a step that was completed earlier in this run is complete
  void RememberIfDone();                  // when the step is left, by whatever way
  void RequirementFailed(bool isFailed);  // counts a failure of the current step, or forgives all its failures
  void GuideEndedTooEarly();              // on the current step, which counts as one failure however often it happens
  const std::vector<StepAnalytics>& StepFailures() const { return stepFailures_; }

  void NewStep();          // forgets the step's requirements
  void Refresh();          // begins a new run
  void DisplayFailures();  // grades the run on the end panel

  // No caller yet.
  bool MultipleAutomoversOnStep(const GuideAssembly& assembly) const;

 private:
  bool AreRequirementsMet() const;
  std::vector<engine::Guid> StepsNotDone() const;

  std::vector<engine::Ref<GuidesGhost>> ghostsThisStep_;
  std::vector<engine::Ref<ToolActivator>> activatorsThisStep_;
  std::vector<engine::Ref<IGuideSelectable>> selectionsThisStep_;
  std::vector<StepAnalytics> stepFailures_;  // one for each failed step, in the order of failing
  std::unordered_set<engine::Guid> completedSteps_;
  int ghostsReached_ = 0;  // by hand; they have left ghostsThisStep_
  bool stepComplete_ = false;
  bool currentStepFailed_ = false;
};

}  // namespace brindlow
