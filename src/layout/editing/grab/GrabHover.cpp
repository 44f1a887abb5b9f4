/*
 * Turns what the ray points at into a grab candidate once per free frame, and keeps its marks,
 * lock tooltip and thumbstick controls in step. A change of focus finds the candidate anew and
 * drops the levels climbed so far. When the candidate is a part, root_ names the scenery or split
 * component around it, and only then do thumbstick clicks count. A climb pushes the old candidate
 * onto levels_ and a step down pops it, so the last level describes what is marked now.
 */
#include "layout/editing/grab/GrabHover.h"

#include "input/controllers/KelvaneControllerHandler.h"
#include "layout/editing/grab/GrabBehaviour.h"
#include "layout/editing/PointerTooltip.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentPicker.h"
#include "layoutmodel/components/SceneryAssembly.h"
#include "layoutmodel/IGrabFilter.h"
#include "layoutmodel/LayoutState.h"
#include "manipulation/Pointer.h"
#include "shell/ApplicationManager.h"
#include "ui/controllers/ControllerOverlayViewModel.h"

namespace brindlow {

using engine::SceneObject;

namespace {

constexpr float kUpwards = 0.1f;  // of the thumbstick

ComponentInstance* HeldAround(const SceneObject& focused) {
  for (const SceneObject* object = &focused; object; object = object->Parent())
    if (auto* instance = object->Get<ComponentInstance>(); instance && instance->HasActiveGrabs()) return instance;
  return nullptr;
}

}  // namespace

void GrabHover::Update() {
  const GazeRayHandler& ray = *hand_.GazeRayHandler();
  // Done before the focus is looked at, so a choice applies to the candidate that is still marked.
  Select(click_.Update(hand_.Gestures()));
  SceneObject* focused = ray.IsOnUI() || click_.HasWalkedOn() ? nullptr : ray.FocusedObject();
  // The stale flag is read first, so it is used up even when the focus has changed too.
  if (std::exchange(isStale_, false) || (focused ? focused->Key() : 0) != focusedObject_.Key()) Focus(focused);
  BindThumbstick(candidate_ && root_ && LevelClick::CanChoose(UsesThumbstick()));
  if (ControllerOverlayViewModel* overlay = hand_.OverlayVM(); overlay && isBound_) overlay->SetGripState(canGrip_);
}

void GrabHover::Clear() {
  Focus(nullptr);
  BindThumbstick(false);
}

ComponentInstance* GrabHover::WholeCandidate() const {
  if (!candidate_ || candidate_->Scenery()) return nullptr;
  return root_ ? root_->Get<ComponentInstance>() : candidate_.Get();
}

// The candidate ---------------------------------------------------------------------------------------

void GrabHover::Focus(SceneObject* focused) {
  HideMarks();
  levels_.clear();
  root_ = nullptr;
  // An overriding candidate survives a move to another object, but not the loss of focus, so
  // Clear() drops it too.
  if (!grabOverride_ || !focused) candidate_ = nullptr;
  focusedObject_ = focused;
  if (focused && !grabOverride_) FindCandidate(*focused);
  ShowMarks();
  ShowThumbstickState(true);
}

void GrabHover::FindCandidate(SceneObject& focused) {
  const PickedComponent picked = ComponentPicker::At(&focused);
  candidate_ = picked.Instance;
  // With a filter in place the picked instance stays whole: root_ is still null, so neither levels
  // nor the thumbstick come into play.
  if (IGrabFilter::Instance) return;
  if (ComponentInstance* held = HeldAround(focused)) {  // the second hand joins the first
    candidate_ = held;
    return;
  }
  // Outside the model layer a component is taken whole, and a scenery not at all.
  if (focused.Layer() != engine::kCadModelLayer) {
    if (picked.Scenery) candidate_ = nullptr;
  } else if (picked.Scenery) {
    root_ = &picked.Scenery->Owner();
    candidate_ = ComponentInstance::EnsureComponentInstance(focused, *root_);
  } else if (LayoutState::Instance().CanSplitComponents && picked.Instance && picked.Instance->MeshNodeVM()) {
    const ComponentPicker::SplitPart split = ComponentPicker::PartOfComponent(focused);
    root_ = split.Root;
    candidate_ = split.Part;
  }
}

// Marks -----------------------------------------------------------------------------------------------

void GrabHover::Mark(std::list<GrabHighlight>& marks, ComponentInstance& component,
                     const std::shared_ptr<engine::Material>& material) const {
  const bool isInReach = hand_.GazeRayHandler()->CurrentFocusedSourceType() == GazeRayHandler::Source::ProximitySourced;
  marks.emplace_back(component, material, isInReach ? GrabHighlight::Style::Outline : GrabHighlight::Style::Box);
}

void GrabHover::HideMarks() {
  marks_.clear();
  canGrip_ = false;
  shownGroup_.Show(-1);
  if (std::exchange(showsTooltip_, false)) Pointer::HideTooltip(hand_.GazeRayHandler());
}

void GrabHover::ShowMarks() {
  HideMarks();
  if (!candidate_) return;
  ComponentInstance* whole = WholeCandidate();
  // For a split component, group and lock are read from the whole, not from the part under the
  // ray.
  const PickedComponent picked = ComponentPicker::At(whole ? &whole->Owner() : nullptr);
  shownGroup_.Show(picked.GroupIndex);
  canGrip_ = !picked.IsLocked;
  if (picked.IsLocked) {
    ShowLockTooltip(*picked.Original);
    // A locked component that is split gets only the tooltip.
    if (!root_) Mark(marks_, *candidate_, hand_.BoxLockedMaterial());
  } else if (!root_) {
    Mark(marks_, *candidate_, hand_.BoxMoveMaterial());
  } else if (!levels_.empty() || !ApplicationManager::Instance().IsHideSceneryBounds()) {
    // The setting hides only the box of the first part; after a climb the assembly is marked
    // regardless.
    Mark(marks_, *candidate_, hand_.BoxHierarchyMaterial());
    if (levels_.empty()) return;
    for (ComponentInstance* part : levels_.back().parts)
      if (part) Mark(marks_, *part, hand_.BoxHierarchyMaterial());
  }
}

void GrabHover::ShowLockTooltip(const ComponentInstance& locked) {
  showsTooltip_ = true;
  Pointer::ShowTooltip(hand_.GazeRayHandler(), PointerTooltip::NameWithType(locked, *locked.LinkedLayoutData()));
}

// The thumbstick --------------------------------------------------------------------------------------

void GrabHover::BindThumbstick(bool isBound) {
  // Update() calls this every frame, so an unchanged state must do nothing, or the handler and the
  // overlay would be added again.
  if (std::exchange(isBound_, isBound) == isBound) return;
  if (!isBound) {
    if (hand_.Controller()) hand_.Gestures().TouchPressed.RemoveAll(&hand_);  // else the program is closing
    return thumbstick_.End();
  }
  hand_.Gestures().TouchPressed.Add(&hand_, [this] { Select(click_.Press(hand_.Gestures(), UsesThumbstick())); });
  if (ControllerOverlayViewModel* overlay = hand_.OverlayVM())
    thumbstick_.ShowOverlay(*overlay, isMultiSelect_ ? "SceneryGrabMulti" : "SceneryGrab");
  if (!isMultiSelect_)
    thumbstick_.ShowHint(hand_.Handedness(), ControllerTooltipType::DirectionalInput,
                         hand_.SceneryHierarchyTooltipMessage());
  ShowThumbstickState(true);
}

void GrabHover::ShowThumbstickState(bool canGoUp) const {
  ControllerOverlayViewModel* overlay = hand_.OverlayVM();
  if (!overlay || !isBound_) return;
  overlay->SetUpperState(canGoUp);
  overlay->SetLowerState(isMultiSelect_ ? !selection_.empty() : !levels_.empty());
}

void GrabHover::Select(std::optional<float> upwards) {
  if (!upwards || hand_.IsGrabbing() || !candidate_ || !root_ || candidate_->HasActiveGrabs()) return;
  isMultiSelect_ ? SelectMulti(*upwards) : SelectHierarchy(*upwards);
}

void GrabHover::SelectHierarchy(float upwards) {
  // Above 0.1 climbs, below it goes one level down, and exactly 0.1 does neither: 0.5 calls
  // LevelUp(), while 0 or -0.5 returns to the candidate below. The upper state turns off only when
  // a climb fails.
  const bool canGoUp = upwards <= kUpwards || LevelUp();
  if (upwards < kUpwards && !levels_.empty()) {
    candidate_ = levels_.back().below;
    levels_.pop_back();
  }
  ShowMarks();
  ShowThumbstickState(canGoUp);
}

// False at the top. The whole of a scenery is marked without its parts.
bool GrabHover::LevelUp() {
  // Starting above root_, the walk would never meet it and would climb out of the scenery or
  // component.
  if (&candidate_->Owner() == root_) return false;
  for (SceneObject* node = candidate_->Owner().Parent(); node && node != root_; node = node->Parent()) {
    Level level{candidate_};
    // With a mesh under A, A under B and B under the root of a scenery, the first click marks A
    // with its meshes, the second marks B alone, and a third meets the root and returns false.
    if (node->Parent() != root_ || !root_->Get<SceneryAssembly>()) {
      for (SceneObject* mesh : ComponentPicker::MeshesBelow(*node))
        level.parts.emplace_back(ComponentInstance::EnsureComponentInstance(*mesh, *root_));
      // An assembly without meshes has nothing to mark, so the climb goes on to its parent.
      if (level.parts.empty()) continue;
    }
    levels_.push_back(std::move(level));
    candidate_ = ComponentInstance::EnsureComponentInstance(*node, *root_);
    return true;
  }
  return false;
}

void GrabHover::SelectMulti(float upwards) {
  const auto isCandidate = [this](const GrabHighlight& mark) { return mark.Target() == candidate_.Get(); };
  // Down clears the whole selection. Up toggles: remove_if returns 0 when the candidate was not
  // selected yet, and only then is it added.
  if (upwards < kUpwards)
    selection_.clear();
  else if (upwards > kUpwards && selection_.remove_if(isCandidate) == 0)
    Mark(selection_, *candidate_, hand_.BoxHierarchyMaterial());
  ShowThumbstickState(true);
}

void GrabHover::SetMultiSelect(bool isOn) {
  isMultiSelect_ = isOn;
  if (!isOn) selection_.clear();
  BindThumbstick(false);  // bound again in the next frame
}

std::vector<ComponentInstance*> GrabHover::SelectedInstances() const {
  std::vector<ComponentInstance*> selected;
  // Skips components that no longer exist.
  for (const GrabHighlight& mark : selection_)
    if (mark.Target()) selected.push_back(mark.Target());
  return selected;
}

}  // namespace brindlow
