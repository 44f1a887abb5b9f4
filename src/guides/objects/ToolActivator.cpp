/*
 * Keeps a tool's place in step with its guide: it pairs with stored or new data, appears on the
 * steps that require it, and passes the tool's use on to the part of its linked ghost. Loading a
 * step clears the mark of use, restores the pose and asks the data whether the tool is required;
 * unloading saves the pose and switches the place off. The active flag guards these switches and
 * the line to the linked part. A use, a switch or a deletion also has the step panel rewrite its
 * required actions.
 */
#include "guides/objects/ToolActivator.h"

#include "engine/data/Fields.h"
#include "engine/physics/Collider.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/MeshRenderer.h"
#include "guides/model/DifficultyManager.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesManager.h"
#include "guides/model/ProgressTracker.h"
#include "guides/objects/GhostParent.h"
#include "guides/objects/GuidesGhost.h"
#include "guides/objects/Toolbox.h"
#include "guides/ui/GuidesUI.h"
#include "guides/ui/StepPanel.h"
#include "layoutmodel/components/ComponentInstance.h"

namespace brindlow {

using engine::Reach;

COMPONENT(ToolActivator, BASE(GuidesObject), FIELD(toolObject_).Required(), FIELD(toolTransform_).Required(),
          FIELD(autoMoverLine_).Required())

void ToolActivator::InitialiseFromData(ActivatorType type, int instanceIndex) {
  Initialise(type);
  DataManager().PairWithData(*this, instanceIndex);
  StartMonitoringSteps();
  // Called directly, because SetActiveState(false) returns early on an activator that is already
  // inactive.
  SetToolObjectVisibility(false);
}

void ToolActivator::InitialiseAsNew(ActivatorType type) {
  Initialise(type);
  DataManager().CreateNewToolData(*this, type);
  PlaceInFrontOfUser(0.3f);
  StartMonitoringSteps();
  // It joins the progress list before SetActiveState has the panel rewritten. UpdateRequirement
  // keeps the same order.
  GuidesManager::Instance->ProgressTracker().AddToToolActivatorsThisStep(*this);
  SetActiveState(true);
}

void ToolActivator::Initialise(ActivatorType type) {
  InitialiseAs(GuideObjectType::ToolActivator, *toolTransform_);
  activatorType_ = type;
  name_ = engine::EnumText(type);
  thumbnail_ = Toolbox::Instance->ToolSprite(type);
  const engine::Bounds bounds = Bounds();
  compInstance_ = ComponentInstance::EnsureComponentInstance(*toolTransform_, *toolTransform_);
  compInstance_->SetBoundingBox(bounds);
}

engine::Guid ToolActivator::Id() {
  return DataManager().GetToolId(*this);
}

void ToolActivator::Delete() {
  // The link is cleared before the calls below, so they no longer find it. The ghost goes back to
  // normal only if it is still paired with this activator, and not if it has since been paired
  // with another.
  GuidesGhost* ghost = std::exchange(linkedGhost_, nullptr);
  if (ghost && ghost->PairedActivator() == this) ghost->SetType(GhostType::Normal, false);
  GuidesObject::Delete();
  GuidesUI::StepPanel()->WriteActionsRequiredPanel();
}

// Using a tool ----------------------------------------------------------------------------------------

bool ToolActivator::CanBeActivatedBy(GuidesTool tool) const {
  using enum ActivatorType;
  // Both turning directions accept the same screwdriver, so the direction is not judged here. A
  // type without a case accepts no tool.
  switch (activatorType_) {
    case FlatScrewdriverClockwise:
    case FlatScrewdriverAntiClockwise:
      return tool == GuidesTool::FlatScrewdriver;
    case PhillipsScrewdriverClockwise:
    case PhillipsScrewdriverAntiClockwise:
      return tool == GuidesTool::PhillipsScrewdriver;
    case PistolGun:
      return tool == GuidesTool::PistolGun;
    case AdjustableWrench:
      return tool == GuidesTool::AdjustableWrench;
    case Combiwrench:
      return tool == GuidesTool::Combiwrench;
    case Cloth:
      return tool == GuidesTool::Cloth;
    case Pliers:
      return tool == GuidesTool::Pliers;
  }
  return false;
}

bool ToolActivator::IsItsTurn() const {
  // Without a linked ghost or a part there is no order to wait for, so the answer is true. If the
  // link is to a part's second ghost while its target is still the first, the answer is false
  // until the target moves on.
  const GhostParent* part = linkedGhost_ ? linkedGhost_->Parent() : nullptr;
  return !part || part->TargetGhost() == linkedGhost_.Get();
}

void ToolActivator::Activate(bool activateAutoMove) {
  // The use is recorded even if no part is moved, and before the panel is rewritten, so that the
  // panel can take it into account.
  hasBeenActivated_ = true;
  if (activateAutoMove && linkedGhost_ && linkedGhost_->IsCurrentlyActive())
    linkedGhost_->Parent()->ActivateAutoMove(true);
  GuidesUI::StepPanel()->WriteActionsRequiredPanel();
}

// The linked ghost ------------------------------------------------------------------------------------

void ToolActivator::LinkAutomover(GuidesGhost& ghost) {
  linkedGhost_ = &ghost;
  // The arrows are told apart by the name of their material, so renaming that material would give
  // them the linked look too.
  for (auto* renderer : toolObject_->GetAllBelow<engine::MeshRenderer>())
    if (renderer->SharedMaterial()->Name() != kDirectionMaterial)
      renderer->SetSharedMaterial(Toolbox::Instance->LinkedToolActivatorMat());
  SetLineRendererActiveState(true);
}

void ToolActivator::SetLineRendererActiveState(bool active) {
  // Stopping the old routine first keeps two from driving the same line. The line stays hidden
  // until the new one has set its ends.
  lineMonitor_.Stop();
  autoMoverLine_->SetEnabled(false);
  if (active) lineMonitor_ = StartRoutine(MonitorLineRenderer());
}

engine::Routine ToolActivator::MonitorLineRenderer() {
  // The link, the part and the mode may change between frames, so all are tested again on each.
  // The first failure hides the line and ends the routine; it takes another
  // SetLineRendererActiveState(true) to bring the line back.
  while (linkedGhost_ && linkedGhost_->Parent() && isCurrentlyActive_ && IsAuthorMode()) {
    const engine::Vec3 ends[] = {activeTransform_->Position(), linkedGhost_->Parent()->CompInstance()->WorldCentre()};
    autoMoverLine_->SetPoints(ends);
    autoMoverLine_->SetEnabled(true);
    co_await engine::NextFrame();
  }
  autoMoverLine_->SetEnabled(false);
}

// Steps -----------------------------------------------------------------------------------------------

void ToolActivator::SetActiveState(bool active) {
  // Switching off twice does nothing, but switching on again runs through and refreshes the
  // visibility and the line.
  if (!active && !isCurrentlyActive_) return;
  isCurrentlyActive_ = active;
  SetToolObjectVisibility(active);
  SetLineRendererActiveState(active);
  if (active) GuidesUI::StepPanel()->SetToolPanelButtonActive(true);
  GuidesUI::StepPanel()->WriteActionsRequiredPanel();
}

void ToolActivator::SetToolObjectVisibility(bool visible) {
  const bool isDrawn =
      visible && (IsAuthorMode() || DifficultyManager::Instance->Difficulty() == GuideDifficulty::Level1);
  // Inactive objects are included, so that they are already in the right state if they are
  // activated later.
  for (auto* renderer : toolObject_->GetAllBelow<engine::Renderable>(Reach::InactiveToo)) renderer->SetEnabled(isDrawn);
  for (auto* collider : toolObject_->GetAllBelow<engine::Collider>(Reach::InactiveToo)) collider->SetEnabled(visible);
}

void ToolActivator::LoadAStep(engine::Guid stepId) {
  // Cleared first, so that a panel rewrite set off by UpdateRequirement does not count a use from
  // an earlier visit.
  hasBeenActivated_ = false;
  LoadPose(stepId);
  UpdateRequirement(stepId);
}

void ToolActivator::UpdateRequirement(engine::Guid stepId) {
  const bool isRequired = DataManager().IsToolRequired(*this, stepId);
  // Without this test an active tool would be added to the progress list a second time.
  if (isRequired == isCurrentlyActive_) return;
  ProgressTracker& progress = GuidesManager::Instance->ProgressTracker();
  isRequired ? progress.AddToToolActivatorsThisStep(*this) : progress.RemoveFromToolActivatorsThisStep(*this);
  SetActiveState(isRequired);
}

void ToolActivator::UnloadAStep(engine::Guid stepId) {
  // Only an active place saves its pose, so steps that do not use the tool are not given one here.
  if (!isCurrentlyActive_) return;
  SaveData(stepId);
  SetActiveState(false);
}

}  // namespace brindlow
