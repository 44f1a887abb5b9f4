// The one active interaction mode: entering it, leaving it, and its hints.
#include "engine/core/Log.h"
#include "input/pointer/GazeRayHandler.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layout/editing/menu/MenuRowLayoutManipulate.h"
#include "layout/editing/panels/UnlockPromptQuestionManager.h"
#include "layout/editing/SelectionBehaviour.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/ComponentPicker.h"
#include "layoutmodel/swap/AlternativeComponentModel.h"
#include "layoutmodel/swap/IsSwappedOut.h"
#include "layoutmodel/swap/OriginalComponentModel.h"
#include "manipulation/box/ManipulationManager.h"
#include "ui/menu/InteractionMenuToggle.h"

namespace brindlow {

using enum InteractionMode;
using BoxMode = ManipulationManager::ManipulationBoxMode;

namespace {

// Keeps at most one interaction mode active and moves between modes by leaving the old one
// completely before entering the new. SetInteractionMode drives this, with EnterMode and LeaveMode
// as counterparts: what one switches on, such as selection, locked bounds, the box or hints, the
// other must switch off. Modes with their own tool find it in tools_, and a picked part goes to
// the tool of the mode active at that moment. Whether locked components are shown is remembered,
// so that a later lock change can update a single component.
constexpr engine::Color kDeleteColour{1, 0, 0, 1};
constexpr engine::Color kLockColour{0.5f, 0.5f, 0.5f, 1};
constexpr engine::Color kPartSelectColour{0, 1, 1, 1};

bool ShowsLockedComponents(InteractionMode mode) {
  return mode == ComponentDelete || mode == ComponentLock || mode == Reorient;
}

void ChooseBoxMode(BoxMode mode, InteractionMenuToggle& boxToggle) {
  // IsOn has to be read before the next line switches the toggle on, so that the manager learns
  // whether the box was already in use.
  ManipulationManager::Instance->ChangeManipulationBoxMode(mode, boxToggle.IsOn());
  boxToggle.SetToggleState(true, false);
}

}  // namespace

void LayoutBehaviour::SetInteractionMode(InteractionMode mode, bool isOn) {
  // Returns when nothing would change: the mode is already active, or a mode that isn't active is
  // switched off. A late "off" from the delete toggle therefore can't end a lock mode that has
  // replaced it.
  if (isOn == (mode == activeInteraction_)) return;
  // The active mode is already None while the old one is being left. Going from ComponentDelete to
  // ComponentLock passes through None, but listeners are told once, at the end, with
  // ComponentLock.
  LeaveMode(std::exchange(activeInteraction_, None));
  if (isOn) {
    // Set before EnterMode, because SelectPart finds its tool through activeInteraction_.
    activeInteraction_ = mode;
    EnterMode(mode);
  }
  LayoutState::Instance().SetInteraction(activeInteraction_);
  InteractionModeChanged(activeInteraction_);
}

// Null for a mode without a registered tool, which callers must check.
ILayoutTool* LayoutBehaviour::ToolOf(InteractionMode mode) const {
  const auto found = tools_.find(mode);
  return found == tools_.end() ? nullptr : found->second.Get();
}

void LayoutBehaviour::EnterMode(InteractionMode mode) {
  if (ShowsLockedComponents(mode)) DisplayLockedComponents(true);
  // Each callback acts on whatever is pointed at when the user selects; the colour tells the modes
  // apart. Modes not listed here leave selection off.
  if (mode == ComponentDelete)
    selectionBehaviour_->EnableSelection([this] { DeleteComponent(); }, kDeleteColour, true);
  else if (mode == InteractionMode::ComponentLock)
    selectionBehaviour_->EnableSelection([this] { UserLockComponent(); }, kLockColour, false);
  else if (mode == CMASelectPart)
    selectionBehaviour_->EnableSelection([this] { SelectPart("CMA Part"); }, kPartSelectColour, false);
  else if (mode == OrthogAnimSelectPart)
    selectionBehaviour_->EnableSelection([this] { SelectPart("Orthogonal Move Animation"); }, kPartSelectColour, false);
  else if (mode == ManipulationBox)
    ManipulationManager::Instance->ToggleManipulation(true);
  if (ILayoutTool* tool = ToolOf(mode)) tool->EnterMode();
  // Comes last, after the tool has entered, since the default hint is text supplied by that tool.
  ShowModeHints(mode);
}

// Tolerates a missing manipulation manager or selection behaviour, unlike EnterMode.
void LayoutBehaviour::LeaveMode(InteractionMode mode) {
  if (ILayoutTool* tool = ToolOf(mode)) tool->LeaveMode();
  if (mode == ManipulationBox && ManipulationManager::Instance)
    ManipulationManager::Instance->ToggleManipulation(false);
  if (ShowsLockedComponents(mode)) DisplayLockedComponents(false);
  // Done for any mode, so a new selecting mode needs no matching entry here.
  if (selectionBehaviour_) selectionBehaviour_->DisableSelection();
  modeHints_.End();
}

void LayoutBehaviour::ShowModeHints(InteractionMode mode) {
  // A null message shows no hint, so a mode may have a trigger text alone. The right hand is the
  // default.
  const auto show = [this](Message trigger, Message grip = nullptr,
                           ControllerHandedness hand = ControllerHandedness::Right) {
    if (trigger) modeHints_.ShowHint(hand, ControllerTooltipType::Trigger, trigger);
    if (grip) modeHints_.ShowHint(hand, ControllerTooltipType::Grip, grip);
  };
  switch (mode) {
    case ComponentGrab:
      // Two-handed grabbing shows the same pair of hints on both controllers, the left one first.
      if (IsTwoHanded()) show(grabModeTriggerTooltipMessage_, grabModeGripTooltipMessage_, ControllerHandedness::Left);
      return show(grabModeTriggerTooltipMessage_, grabModeGripTooltipMessage_);
    case ComponentDelete:
      return show(deleteModeTooltipMessage_);
    case InteractionMode::ComponentLock:
      return show(lockModeTooltipMessage_);
    case Reorient:
      return show(resetOrientationTooltipMessage_);
    case Ungroup:
      return show(loadDetailUngroupModeTooltipMessage_);
    case ComponentGrouping:
      return show(groupingTooltipMessage_);
    case CopyPaste:
      return show(copyPasteTriggerTooltipMessage_, copyPasteGripTooltipMessage_);
    case ChecklistPin:
      return show(checklistPinModeTooltipMessage_);
    default:
      // A mode without a case above takes its trigger text from its tool, and shows nothing if it
      // has none.
      if (const ILayoutTool* tool = ToolOf(mode)) show(tool->PartSelectTooltipMessage());
  }
}

void LayoutBehaviour::SelectPart(const char* modeName) {
  const PickedComponent picked = ComponentPicker::UnderRay(GazeManager::Instance->PointerRay());
  // Scenery isn't made of selectable parts here, so it is refused with a warning; modeName serves
  // that message alone. A ray that meets no component is ignored silently.
  if (picked.Scenery) return engine::Log::Warning("{} Select Mode Selected Scenery - not doing anything", modeName);
  if (ILayoutTool* tool = ToolOf(activeInteraction_); tool && picked.Instance)
    tool->ComponentPartSelected(*picked.Instance);
}

// The manipulation box --------------------------------------------------------------------------------

void LayoutBehaviour::ManipulationBoxMode(bool isOn) {
  // The event below is raised even if this call changes nothing.
  SetInteractionMode(ManipulationBox, isOn);
  OnManipulationBoxTogglePressed(isOn);
}

InteractionMenuToggle* LayoutBehaviour::ManipulationBoxModeToggle() const {
  return MenuRowLayoutManipulate::Instance ? MenuRowLayoutManipulate::Instance->ManipulationBoxToggle() : nullptr;
}

void LayoutBehaviour::ManipulationBoxComponentSelectionMode(bool isOn) {
  // Ignores being switched off, as the other box mode's own call makes the change.
  if (isOn) ChooseBoxMode(BoxMode::ComponentManipulation, *ManipulationBoxModeToggle());
}

void LayoutBehaviour::ManipulationBoxRootSelectionMode(bool isOn) {
  if (isOn) ChooseBoxMode(BoxMode::RootManipulation, *ManipulationBoxModeToggle());
}

// Locked components -----------------------------------------------------------------------------------

void LayoutBehaviour::DisplayLockedComponents(bool boundsVisible) {
  // Kept even when there is no registry yet, because ShowLockState relies on it.
  lockedComponentsVisible_ = boundsVisible;
  if (!registry_) return;
  for (ComponentInstance* component : registry_->GetComponentInstances()) {
    const LayoutComponent* record = component->LinkedLayoutData();
    if (!record || record->Type != LayoutComponent::ComponentType::Locked) continue;
    // Swapped-out components are left alone, as in ShowLockState, so no box appears around
    // something that has been replaced.
    if (component->Scenery() || IsSwappedOut(*component)) continue;
    if (boundsVisible)
      component->ShowBoundingBox(boxLockedMaterial_);
    else
      component->HideBoundingBox();
  }
}

// Updates what is shown after a lock was changed by something other than the lock tool.
void LayoutBehaviour::ShowLockState(int instanceId) {
  ComponentInstance* component = FindComponent(instanceId);
  // Does nothing unless a mode that shows locked components is active, so locking a component
  // during a grab draws no box.
  if (!lockedComponentsVisible_ || !component || !component->LinkedLayoutData() || IsSwappedOut(*component)) return;
  if (component->LinkedLayoutData()->IsLocked())
    component->ShowBoundingBox(boxLockedMaterial_);
  else
    component->HideBoundingBox();
}

void LayoutBehaviour::ShowUnlockPrompt(ComponentInstance& component) {
  if (UnlockPromptQuestionManager::Instance) UnlockPromptQuestionManager::Instance->ShowPrompt(component);
}

}  // namespace brindlow
