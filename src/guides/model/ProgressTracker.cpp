/*
 * Judges a step by the live state of the ghosts, activators and selections listed for it. Checks
 * made when a step is left or the guide is ended enter finished steps in completedSteps_, and
 * wrong actions go to stepFailures_. The lists last until the step's unload event runs NewStep;
 * the two collections of the run last until Refresh. DisplayFailures builds the grade from those
 * two.
 */
#include "guides/model/ProgressTracker.h"

#include "engine/core/Living.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesManager.h"
#include "guides/model/playback/AutoPlaybackManager.h"
#include "guides/model/StepTracker.h"
#include "guides/objects/AssemblyNodeGroup.h"
#include "guides/objects/GuideAssemblyNode.h"
#include "guides/objects/GuidesGhost.h"
#include "guides/objects/ToolActivator.h"
#include "guides/ui/GuideEndPanel.h"
#include "guides/ui/GuidesUI.h"
#include "guides/ui/OutlinePanelViewModel.h"
#include "guides/ui/StepPanel.h"

namespace brindlow {

namespace {

// References to destroyed objects are skipped before the test, so such an object counts neither as
// open nor as done.
template <class T, class Test>
int Count(const std::vector<engine::Ref<T>>& references, Test test) {
  return static_cast<int>(std::ranges::count_if(references, [&](T* target) { return target && test(*target); }));
}

const GuideAssembly* AssemblyOf(GhostParent& part) {
  if (part.IsAssemblyNode()) return part.AsAssemblyNode()->ParentAssembly();
  return part.IsGroup() ? part.AsGroup()->ParentAssembly() : nullptr;
}

void FlagInOutline(engine::Guid step, bool isFailed) {
  OutlinePanelViewModel* outline = GuidesUI::OutlinePanel();
  if (!outline) return;
  const GuideDataManager& guide = GuidesManager::Instance->DataManager();
  const int task = guide.GetTaskIndex(guide.GetTaskId(step));
  outline->IsStepFailed(task, guide.GetStepIndex(step), isFailed);
  outline->IsTaskFailed(task, isFailed);
}

}  // namespace

ProgressTracker::ProgressTracker() {
  // StepTracker has to exist already, and its own handler for this event has to run first: it
  // calls RememberIfDone, which needs the lists that NewStep clears.
  StepTracker::Instance->OnUnloadStep.Add(this, &ProgressTracker::NewStep);
}

void ProgressTracker::NewStep() {
  ghostsThisStep_.clear();
  ghostsReached_ = 0;
  activatorsThisStep_.clear();
  selectionsThisStep_.clear();
  stepComplete_ = currentStepFailed_ = false;
}

void ProgressTracker::Refresh() {
  // The records tell which outline marks to take back, so they are cleared only afterwards.
  for (const StepAnalytics& failure : stepFailures_) FlagInOutline(failure.StepId, false);
  stepFailures_.clear();
  completedSteps_.clear();
}

// Requirements --------------------------------------------------------------------------------------------

void ProgressTracker::AddToGhostsThisStep(GuidesGhost& ghost) {
  ghostsThisStep_.emplace_back(&ghost);
  if (AutoPlaybackManager::IsOn()) AutoPlaybackManager::Instance->AddToActionsThisStep(ghost);
}

void ProgressTracker::RemoveFromGhostsThisStep(GuidesGhost& ghost) {
  std::erase_if(ghostsThisStep_, [&](const GuidesGhost* listed) { return listed == &ghost; });
}

// The ghost moves from the list to a counter. With three normal ghosts, reaching one leaves two
// listed and ghostsReached_ at 1, so GhostsRequiredThisStep still gives 3. A second report finds
// nothing to erase and isn't counted.
void ProgressTracker::GhostReached(GuidesGhost& ghost) {
  const bool wasRequired =
      std::erase_if(ghostsThisStep_, [&](const GuidesGhost* listed) { return listed == &ghost; }) > 0;
  if (wasRequired && ghost.GhostType() == GhostType::Normal) ++ghostsReached_;
}

void ProgressTracker::AddToToolActivatorsThisStep(ToolActivator& activator) {
  activatorsThisStep_.emplace_back(&activator);
  if (AutoPlaybackManager::IsOn()) AutoPlaybackManager::Instance->AddToActionsThisStep(activator);
}

void ProgressTracker::RemoveFromToolActivatorsThisStep(ToolActivator& activator) {
  std::erase_if(activatorsThisStep_, [&](const ToolActivator* listed) { return listed == &activator; });
}

void ProgressTracker::AddToSelectionRequirementsThisStep(IGuideSelectable& selectable) {
  // A part that is reported twice would otherwise be counted twice by SelectionsHitThisStep.
  if (Count(selectionsThisStep_, [&](const IGuideSelectable& listed) { return &listed == &selectable; }) == 0)
    selectionsThisStep_.emplace_back(&selectable);
  if (AutoPlaybackManager::IsOn())
    AutoPlaybackManager::Instance->AddToActionsThisStep(selectable);
  else if (!GuidesManager::Instance->IsAuthorMode() && GuidesUI::StepPanel())
    GuidesUI::StepPanel()->SetSelectModeToggleActive(true);
}

std::vector<GuidesGhost*> ProgressTracker::GhostsThisStep() const {
  return engine::Living(ghostsThisStep_);
}

std::vector<ToolActivator*> ProgressTracker::ToolActivatorsThisStep() const {
  return engine::Living(activatorsThisStep_);
}

std::vector<IGuideSelectable*> ProgressTracker::SelectionsThisStep() const {
  std::vector<IGuideSelectable*> parts = engine::Living(selectionsThisStep_);
  std::erase_if(parts, [](const IGuideSelectable* part) { return !part->SelectionRequired(); });  // an author's change
  return parts;
}

int ProgressTracker::GhostsRequiredThisStep() const {
  return ghostsReached_ +
         Count(ghostsThisStep_, [](const GuidesGhost& ghost) { return ghost.GhostType() == GhostType::Normal; });
}

// Adds the ghosts that have left the list to those still listed but no longer active.
int ProgressTracker::GhostsHitThisStep() const {
  return ghostsReached_ + Count(ghostsThisStep_, [](const GuidesGhost& ghost) {
           return ghost.GhostType() == GhostType::Normal && !ghost.IsCurrentlyActive();
         });
}

int ProgressTracker::ToolActivatorsHitThisStep() const {
  return Count(activatorsThisStep_, [](const ToolActivator& activator) { return activator.HasBeenActivated(); });
}

// A required part that can't be selected any more counts as selected; AreRequirementsMet uses the
// opposite test.
int ProgressTracker::SelectionsHitThisStep() const {
  return Count(selectionsThisStep_,
               [](const IGuideSelectable& part) { return part.SelectionRequired() && !part.CanBeSelected(); });
}

std::vector<GuidesGhost*> ProgressTracker::GetOtherAutomoversInAssembly(const GuideAssembly& assembly) const {
  std::vector<GuidesGhost*> ghosts = GhostsThisStep();
  // Keeps tool-driven ghosts whose part belongs to this assembly and has that very ghost as its
  // target; a part's other ghosts drop out.
  std::erase_if(ghosts, [&](GuidesGhost* ghost) {
    GhostParent* part = ghost->Parent();
    return ghost->GhostType() == GhostType::Normal || !part || AssemblyOf(*part) != &assembly ||
           part->TargetGhost() != ghost;
  });
  return ghosts;
}

bool ProgressTracker::MultipleAutomoversOnStep(const GuideAssembly& assembly) const {
  // The list includes every matching ghost, so a single mover gives a size of 1 and only two or
  // more are multiple.
  return GetOtherAutomoversInAssembly(assembly).size() > 1;
}

// Decisions -----------------------------------------------------------------------------------------------

bool ProgressTracker::AreRequirementsMet() const {
  const auto isUnreached = [](const GuidesGhost& ghost) {
    return ghost.IsCurrentlyActive() && !(ghost.Parent() && ghost.Parent()->IsMovingTo(ghost));
  };
  const auto isUnused = [](const ToolActivator& activator) { return !activator.HasBeenActivated(); };
  const auto isUnselected = [](const IGuideSelectable& part) {
    return part.SelectionRequired() && part.CanBeSelected();
  };
  return Count(ghostsThisStep_, isUnreached) + Count(activatorsThisStep_, isUnused) +
             Count(selectionsThisStep_, isUnselected) ==
         0;
}

void ProgressTracker::CheckStepComplete() {
  // A step that is complete and hasn't failed since needs no new check; a failure after completion
  // opens it again.
  if (stepComplete_ && !currentStepFailed_) return;
  if (GuidesManager::Instance->IsAuthorMode()) return SetStepComplete(true);
  const engine::Guid step = StepTracker::Instance->CurrentStep();
  if (AreRequirementsMet()) completedSteps_.insert(step);
  // Asks the set and not the requirements, so a step done earlier in the run stays complete when
  // its objects are open again on a return visit.
  stepComplete_ = completedSteps_.contains(step);
  currentStepFailed_ = false;
  // From level 2 on, wrong actions are forgiven at every check; before that only once the step is complete.
  if (stepComplete_ || DifficultyManager::Instance->Difficulty() >= GuideDifficulty::Level2) RequirementFailed(false);
}

// Unlike CheckStepComplete it leaves stepComplete_ alone, as the step is on its way out. It has to
// run while the requirements are still listed and currentStep_ still names the step being left.
void ProgressTracker::RememberIfDone() {
  if (GuidesManager::Instance->IsAuthorMode()) return;
  const engine::Guid step = StepTracker::Instance->CurrentStep();
  if (AreRequirementsMet()) completedSteps_.insert(step);
  if (completedSteps_.contains(step)) RequirementFailed(false);
}

void ProgressTracker::RequirementFailed(bool isFailed) {
  currentStepFailed_ = isFailed;
  const engine::Guid step = StepTracker::Instance->CurrentStep();
  auto record = std::ranges::find(stepFailures_, step, &StepAnalytics::StepId);
  if (isFailed) {
    // Inserting can move the vector's storage, so the iterator is replaced by the one that emplace
    // returns. Later failures of the step find this record and only raise a count: two on a step
    // that isn't critical add 2 to MinorFailCount.
    if (record == stepFailures_.end()) record = stepFailures_.emplace(record, step);
    ++(GuidesManager::Instance->DataManager().StepIsCritical(step) ? record->CriticalFailCount
                                                                   : record->MinorFailCount);
  } else if (record != stepFailures_.end()) {
    stepFailures_.erase(record);
  }
  FlagInOutline(step, isFailed);
}

void ProgressTracker::GuideEndedTooEarly() {
  const engine::Guid step = StepTracker::Instance->CurrentStep();
  const auto isCounted = [step](const StepAnalytics& record) { return record.StepId == step && record.EndedGuide; };
  // Set before the early return, because the check in EndGuide may just have cleared it.
  currentStepFailed_ = true;
  if (std::ranges::any_of(stepFailures_, isCounted)) return;
  RequirementFailed(true);
  // The search can't miss: RequirementFailed(true) has just found or made the step's record.
  std::ranges::find(stepFailures_, step, &StepAnalytics::StepId)->EndedGuide = true;
}

// A failed step is left out even if it wasn't completed, so the report doesn't get it both as
// failed and as not done.
std::vector<engine::Guid> ProgressTracker::StepsNotDone() const {
  std::vector<engine::Guid> steps = GuidesManager::Instance->DataManager().Steps();
  std::erase_if(steps, [this](engine::Guid step) {
    return completedSteps_.contains(step) || std::ranges::count(stepFailures_, step, &StepAnalytics::StepId) > 0;
  });
  return steps;
}

void ProgressTracker::DisplayFailures() {
  const DifficultyManager& training = *DifficultyManager::Instance;
  const GuideRun run{.Failures = stepFailures_, .StepsNotDone = StepsNotDone(), .Level = training.Difficulty()};
  const GuideReport report(run, GuidesManager::Instance->DataManager());
  // These marks appear only in the outline. No failure is recorded, so showing the result again
  // gives the same list.
  for (const engine::Guid step : run.StepsNotDone) FlagInOutline(step, true);
  if (!run.IsFaultless() && !training.IsAutoPlayback()) GuidesUI::OutlinePanel()->SetOutlinePanelActive(true);
  GuidesUI::GuideEndPanel()->DisplayGradingArea(report.Summary(), report.Report(), report.Failed());
}

}  // namespace brindlow
