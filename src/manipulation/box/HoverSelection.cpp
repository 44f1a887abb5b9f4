/*
 * Turns the object under the pointer into a candidate component, boxes it and offers it to the
 * trigger. Focus starts afresh for each new object, while the thumbstick moves the candidate along
 * a stack of levels that remembers what to restore on the way back. A candidate alone is enough
 * for the trigger, but climbing also needs a root, which bounds the climb. Button listeners and
 * the stop on walking outlast a frame, so Clear has to be called once Update is no longer called.
 */
#include "manipulation/box/HoverSelection.h"

#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentPicker.h"
#include "layoutmodel/components/LayoutHelpers.h"
#include "layoutmodel/components/SceneryAssembly.h"
#include "layoutmodel/IGrabFilter.h"
#include "layoutmodel/LayoutState.h"
#include "layoutmodel/package/LayoutComponent.h"
#include "manipulation/Pointer.h"
#include "shell/ApplicationManager.h"
#include "shell/ExperienceState.h"
#include "ui/controllers/ControllerOverlayManager.h"
#include "ui/controllers/ControllerOverlayViewModel.h"

namespace brindlow {

using engine::SceneObject;

namespace {

constexpr float kUpwards = 0.1f;  // of the thumbstick

void ShowWayUp(bool isOpen) {
  if (auto* overlay = ControllerOverlayManager::PointerController()) overlay->SetUpperState(isOpen);
}

void ShowWayDown(bool isOpen) {
  if (auto* overlay = ControllerOverlayManager::PointerController()) overlay->SetLowerState(isOpen);
}
}  // namespace

void HoverSelection::Update() {
  const GazeRayHandler* ray = Pointer::Ray();
  // Leaves the highlight and the listeners as they stand, so the candidate can't change while the
  // trigger is held.
  if (!ray || Pointer::Hand()->TriggerHeld() || ExperienceState::Instance().IsGuideRunning()) return;
  SceneObject* hovered = ray->IsOnUI() ? nullptr : ray->FocusedObject();
  if (hovered && hovered->Layer() != engine::kCadModelLayer) hovered = nullptr;
  if (hovered != focusedObject_) Focus(hovered);
  SetTakesTrigger(candidate_ && !setup_.isBoxed(*candidate_));
  SetTakesThumbstick(candidate_ && root_ && LevelClick::CanChoose(stopsWalking_));
  if (const std::optional<float> upwards = click_.Update(*Pointer::Hand())) SelectHierarchy(*upwards);
  // The click that leaves the last level must not walk off.
  SetStopsWalking(!levels_.empty() || (stopsWalking_ && Pointer::Hand()->TouchPadValue() != engine::Vec2(0)));
}

void HoverSelection::Clear() {
  Focus(nullptr);
  SetTakesTrigger(false);
  SetTakesThumbstick(false);
  SetStopsWalking(false);
}

// Levels are unwound first: that hides the boxes they opened and brings back the lowest candidate,
// whose own box is hidden next. Only then may the references be dropped.
void HoverSelection::Focus(SceneObject* hovered) {
  while (!levels_.empty()) LevelDown();
  if (candidate_) candidate_->HideBoundingBox();
  if (std::exchange(showsTooltip_, false)) Pointer::HideTooltip(Pointer::Ray());
  shownGroup_.Show(-1);
  candidate_ = nullptr;
  root_ = nullptr;
  // Kept even if no candidate is found, so that Update doesn't repeat the search each frame over
  // the same object.
  focusedObject_ = hovered;
  if (hovered) FindCandidate(*hovered);
  if (candidate_) Highlight();
}

// Besides the candidate this decides whether climbing is possible: `root_` stays null with a grab
// filter or for a component picked as a whole, and the thumbstick is then not taken.
void HoverSelection::FindCandidate(SceneObject& hovered) {
  const PickedComponent picked = ComponentPicker::At(&hovered);
  if (IGrabFilter::Instance) {
    candidate_ = picked.Instance;
  } else if (picked.Scenery) {
    root_ = &picked.Scenery->Owner();
    candidate_ = ComponentInstance::EnsureComponentInstance(hovered, *root_);
  } else if (LayoutState::Instance().CanSplitComponents) {
    const ComponentPicker::SplitPart split = ComponentPicker::PartOfComponent(hovered);
    root_ = split.Root;
    candidate_ = split.Part;
  } else {
    candidate_ = picked.Instance;
    shownGroup_.Show(picked.GroupIndex);
  }
}

void HoverSelection::Highlight() {
  const BaseComponentManager* registry = BaseComponentManager::Instance;
  std::shared_ptr<LayoutComponent> record;
  // A locked component without a record gets no tooltip, and one below a root gets no box either.
  if (registry && LayoutHelpers::DetermineComponentLockedStatus(candidate_, *registry, record)) {
    showsTooltip_ = record != nullptr;
    if (showsTooltip_) Pointer::ShowTooltip(Pointer::Ray(), std::string(engine::EnumText(record->Type)));
    if (!root_) candidate_->ShowBoundingBox(setup_.lockedMaterial);
  } else if (!setup_.isBoxed(*candidate_)) {
    if (!root_)
      candidate_->ShowBoundingBox(setup_.moveMaterial);
    else if (!ApplicationManager::Instance().IsHideSceneryBounds())
      candidate_->ShowBoundingBox(setup_.hierarchyMaterial);
  }
}

// The trigger is released when there is nothing to pick, so that it works on the handles of the box.
void HoverSelection::SetTakesTrigger(bool takes) {
  // The exchange yields the old value, so an unchanged state returns here and the listener isn't
  // added again each frame.
  if (std::exchange(takesTrigger_, takes) == takes || !Pointer::Hand()) return;
  if (!takes) return Pointer::Hand()->TriggerPressed.RemoveAll(this);
  Pointer::Hand()->TriggerPressed.Add(this, [this] {
    // Reads the candidate at the time of the press, so the listener needn't be renewed when the
    // candidate changes.
    if (candidate_ && !Pointer::Ray()->IsOnUI()) setup_.pick(*candidate_);
  });
}

void HoverSelection::SetTakesThumbstick(bool takes) {
  if (std::exchange(takesThumbstick_, takes) == takes || !Pointer::Hand()) return;
  if (takes)
    Pointer::Hand()->TouchPressed.Add(this, [this] {
      const std::optional<float> upwards = click_.Press(*Pointer::Hand(), stopsWalking_);
      if (upwards) SelectHierarchy(*upwards);
    });
  else
    Pointer::Hand()->TouchPressed.RemoveAll(this);
  ShowWayUp(takes);
  ShowWayDown(false);
}

void HoverSelection::SetStopsWalking(bool stops) {
  if (std::exchange(stopsWalking_, stops) != stops && GestureManager::Instance)
    GestureManager::Instance->SetNavigationEnabled(!stops);
}

// Assembly levels ---------------------------------------------------------------------------------

void HoverSelection::SelectHierarchy(float upwards) {
  if (!candidate_ || !root_ || Pointer::Hand()->GripHeld() || ExperienceState::Instance().IsGuideRunning()) return;
  // A value of 0.5 climbs and -0.5 goes back.
  if (upwards > kUpwards) LevelUp();
  if (upwards < kUpwards && !levels_.empty()) LevelDown();
}

// Skips levels that contain no further part.
void HoverSelection::LevelUp() {
  if (&candidate_->Owner() == root_) return;
  for (SceneObject* node = candidate_->Owner().Parent(); node && node != root_; node = node->Parent()) {
    Level level{candidate_};
    // The node directly below a scenery's root counts as a level even if it adds no part, and then
    // only its own box is shown.
    const bool isWholeScenery = node->Parent() == root_ && root_->Get<SceneryAssembly>();
    if (!isWholeScenery) level.parts = ShowPartsBelow(*node);
    // If a part's box already shows and its parent holds only that part, nothing new is shown and
    // the parent is skipped; a grandparent with a second part becomes the next level.
    if (!isWholeScenery && level.parts.empty()) continue;
    levels_.push_back(std::move(level));
    candidate_ = ComponentInstance::EnsureComponentInstance(*node, *root_);
    candidate_->ShowBoundingBox(setup_.hierarchyMaterial);
    return ShowWayDown(true);
  }
  // Reached when no node below the root made a level, so there is nothing further to climb to.
  ShowWayUp(false);
}

std::vector<engine::Ref<ComponentInstance>> HoverSelection::ShowPartsBelow(SceneObject& node) {
  std::vector<engine::Ref<ComponentInstance>> shown;
  for (SceneObject* mesh : ComponentPicker::MeshesBelow(node)) {
    ComponentInstance* part = ComponentInstance::EnsureComponentInstance(*mesh, *root_);
    // Boxes that already show belong to the candidate or to a lower level. Leaving them out of the
    // list keeps LevelDown from hiding them too early.
    if (part->IsBoundingBoxShowing()) continue;
    part->ShowBoundingBox(setup_.hierarchyMaterial);
    shown.push_back(part);
  }
  return shown;
}

// Needs at least one level, which both callers check. The box of the candidate below is not shown
// again, because LevelUp left it as it was.
void HoverSelection::LevelDown() {
  for (const auto& part : levels_.back().parts)
    if (part) part->HideBoundingBox();
  if (candidate_) candidate_->HideBoundingBox();
  candidate_ = levels_.back().below;
  levels_.pop_back();
  ShowWayUp(true);
  ShowWayDown(!levels_.empty());
}

}  // namespace brindlow
