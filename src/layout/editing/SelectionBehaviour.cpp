/*
 * Runs the picking for one mode at a time: EnableSelection attaches the trigger handler and sets
 * the colour, OnUpdate moves the mark when the focus changes, and the trigger runs the mode's
 * action. StopSelecting only pauses this and keeps the handler, while DisableSelection also
 * detaches it. After either, only EnableSelection starts it again.
 */
#include "layout/editing/SelectionBehaviour.h"

#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "input/gestures/GestureHandler.h"
#include "input/gestures/GestureManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "layout/editing/PointerTooltip.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/ComponentPicker.h"
#include "layoutmodel/components/SceneryAssembly.h"
#include "layoutmodel/package/LayoutComponent.h"

namespace brindlow {

COMPONENT(SelectionBehaviour, FIELD(highlightMaterial_).Required())

namespace {

bool IsMovable(const LayoutComponent* record) {
  return record && record->Type == LayoutComponent::ComponentType::Movable;
}

}  // namespace

const std::shared_ptr<engine::Material>& SelectionBehaviour::CurrentHighlightMaterial() {
  // Copied on first use, so that recolouring leaves the configured material as it was.
  if (!highlightMaterialInstance_) highlightMaterialInstance_ = engine::Material::Copy(*highlightMaterial_);
  return highlightMaterialInstance_;
}

void SelectionBehaviour::EnableSelection(std::function<void()> selectAction, engine::Color colour,
                                         bool canSelectScenery) {
  // Removes the previous mode's handler first; otherwise one press would act twice.
  DisableSelection();
  // Uses the configured material's alpha, not the copy's, so that it doesn't shrink with each
  // mode: 0.8 times 0.5 gives 0.4 every time.
  colour.a *= highlightMaterial_->MainColor().a;  // the component stays visible in its box
  CurrentHighlightMaterial()->SetMainColor(colour);
  selectAction_ = std::move(selectAction);
  canSelectScenery_ = canSelectScenery;
  isSelecting_ = true;
  GestureManager::Instance->PrimaryControllerGestureHandler()->TriggerPressed.Add(
      this, &SelectionBehaviour::OnTriggerPressed);
}

void SelectionBehaviour::DisableSelection() {
  StopSelecting();
  // A non-empty action stands for an attached handler, so a second call does nothing. The manager
  // may be gone already when this is called from OnDestroy.
  if (std::exchange(selectAction_, nullptr) && GestureManager::Instance)
    GestureManager::Instance->PrimaryControllerGestureHandler()->TriggerPressed.RemoveAll(this);
}

void SelectionBehaviour::StopSelecting() {
  isSelecting_ = false;
  // Lets the object that is still under the pointer be marked again after the next
  // EnableSelection.
  lastFocused_ = nullptr;
  Unmark();
}

void SelectionBehaviour::SetActiveState(bool isActive) {
  if (!isActive) StopSelecting();
}

void SelectionBehaviour::OnTriggerPressed() {
  // The copy keeps the function alive if the action disables selection, which clears selectAction_
  // while it runs.
  const std::function<void()> action = selectAction_;  // which may change the mode
  if (isSelecting_) action();
}

void SelectionBehaviour::OnUpdate() {
  if (!isSelecting_) return;
  engine::SceneObject* focused = GazeManager::Instance->PointerRay()->FocusedObject();
  // Picks again only when the focused object changes, so a mark isn't refreshed while the pointer
  // stays on the same object.
  if (std::exchange(lastFocused_, focused) == focused) return;
  Unmark();
  Mark();
}

void SelectionBehaviour::Mark() {
  const PickedComponent picked = ComponentPicker::UnderRay(GazeManager::Instance->PointerRay());
  if (picked.Scenery && !canSelectScenery_) return PointerTooltip::Show("Scenery cannot be selected.");
  if (picked.Scenery && picked.Scenery->InstanceId() != 0) return PointerTooltip::Hide();
  if (!picked.IsComponent()) return;

  // Set even when no box is shown; Unmark reads the record again to decide whether there is a box
  // to hide.
  marked_ = picked.Instance;
  const LayoutComponent* record = marked_->LinkedLayoutData();
  if (!record)
    PointerTooltip::Hide();
  else if (IsMovable(record))
    marked_->ShowBoundingBox(CurrentHighlightMaterial());
  else
    PointerTooltip::ShowWithType(*marked_, *record);
}

// Leaves the box of a locked component alone: the mode shows it.
void SelectionBehaviour::Unmark() {
  if (marked_ && IsMovable(marked_->LinkedLayoutData())) marked_->HideBoundingBox();
  marked_ = nullptr;
}

}  // namespace brindlow
