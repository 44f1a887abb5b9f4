/*
 * Keeps a list of borrowed components with the place each had in the layout, and restores them
 * when the mode ends. Begin and End bracket the mode and switch the menu, the undo history and
 * move recording together. In between, Borrow must come before a component is moved, since the
 * other methods go by the noted place. An entry leaves the list through Return, which restores it,
 * through Keep, which accepts the new place, or when its component is deleted.
 */
#include "pathanalysis/setup/SetUpMode.h"

#include <algorithm>

#include "engine/core/Component.h"
#include "engine/math/Math.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layout/editing/menu/InteractionMenuLayoutManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/SceneUpdates.h"
#include "layoutmodel/LayoutState.h"
#include "layoutmodel/undo/MoveRecorder.h"
#include "layoutmodel/undo/UndoManager.h"
#include "pathanalysis/PathAnalysisManager.h"
#include "pathanalysis/setup/SetUpComponent.h"
#include "scenes/minimap/MinimapManager.h"
#include "shell/UnsavedWork.h"
#include "ui/menu/InteractionMenuManager.h"
#include "ui/menu/InteractionMenuToggle.h"

namespace brindlow {

namespace {

const std::string& ToolGroupKey() {
  return InteractionMenuLayoutManager::Instance->LayoutActiveActionToggleGroupKey();
}

}  // namespace

// The handlers are added once and stay while the mode is off, so exit may be called at times when
// there is nothing to leave. They capture this object, which must therefore not be moved or
// destroyed before the owner's handlers are gone.
void SetUpMode::Initialise(engine::Component& owner, Actions actions) {
  actions_ = std::move(actions);
  LayoutState& layout = LayoutState::Instance();
  for (engine::Event<>* end : {&layout.Saving, &layout.Unloading, &UnsavedWork::Instance().Leaving})
    end->Add(&owner, [this] { actions_.exit(); });
  PathAnalysisManager::Instance->HostStatusChanged.Add(&owner, [this](bool isHost) {
    if (!isHost) actions_.exit();
  });
  layout.ComponentRemoved.Add(&owner, [this](int instanceId) { OnComponentRemoved(instanceId); });
}

void SetUpMode::Begin() {
  LayoutBehaviour::Instance->TableView(false);
  InteractionMenuManager& menu = *InteractionMenuManager::Instance;
  menu.TurnOffAllInInteractionToggleGroup(ToolGroupKey());
  menu.SetInteractionMenuModeOverride(InteractionMenuOverrideState::LayoutComponentManipulationAnalysis);
  PathAnalysisManager::SetUndoManagerAvailable(false);
  UndoManager::Instance().SetIsIgnoringMoveActions(true);
}

// Components go back while moves are still ignored, so their return does not enter the undo
// history. Each entry is popped only after PutBack, which looks up the noted place in the list.
void SetUpMode::End() {
  while (!borrowed_.empty()) {
    if (ComponentInstance* component = borrowed_.back().component) PutBack(*component);
    borrowed_.pop_back();
  }
  if (InteractionMenuManager::Instance)
    InteractionMenuManager::Instance->SetInteractionMenuModeOverride(InteractionMenuOverrideState::None);
  // A recording that is still being monitored keeps undo unavailable even though this mode is
  // over.
  const PathAnalysisManager* paths = PathAnalysisManager::Instance;
  if (!paths || !paths->RecordingIsMonitoring())
    PathAnalysisManager::SetUndoManagerAvailable(true);  // or when the recording ends
  UndoManager::Instance().SetIsIgnoringMoveActions(false);
  if (MinimapManager::Instance) MinimapManager::Instance->UpdateMapRenderAfterFrames(1);
}

// Borrowed components -----------------------------------------------------------------------------------

const SetUpMode::Borrowed* SetUpMode::Find(const ComponentInstance& component) const {
  const auto found =
      std::ranges::find(borrowed_, &component, [](const Borrowed& entry) { return entry.component.Get(); });
  return found == borrowed_.end() ? nullptr : &*found;
}

// Also sweeps out entries whose component no longer exists.
void SetUpMode::Forget(const ComponentInstance& component) {
  std::erase_if(borrowed_, [&](const Borrowed& entry) { return !entry.component || entry.component == &component; });
}

// A running animation is ended first, or the noted place could be one that the component was only
// passing through. A second call keeps the first place, so several moves in a row still lead back
// to the start.
void SetUpMode::Borrow(ComponentInstance& component) {
  component.EndTransformAnimation();
  if (!Find(component)) borrowed_.push_back({&component, component.LayoutPose()});
}

// Compares with AreEqual, unlike PutBack, which restores on an exact difference. A component that
// was never borrowed counts as not moved.
bool SetUpMode::HasMoved(const ComponentInstance& component) const {
  const Borrowed* borrowed = Find(component);
  if (!borrowed) return false;
  const engine::Pose now = component.LayoutPose();
  return !engine::AreEqual(now.position, borrowed->place.position) ||
         !engine::AreEqual(now.rotation, borrowed->place.rotation);
}

// Leaves the entry in the list, so the component can be moved and put back again. Release comes
// before the comparison because a grab or the manipulation box could still change the pose.
void SetUpMode::PutBack(ComponentInstance& component) {
  const Borrowed* borrowed = Find(component);
  if (!borrowed) return;
  SetUpComponent::Release(component);
  const engine::Pose now = component.LayoutPose();
  if (now.position == borrowed->place.position && now.rotation == borrowed->place.rotation) return;
  // Place only sets the pose; the next two calls announce it. An unmoved component has returned
  // above and announces nothing.
  SetUpComponent::Place(component, borrowed->place);
  component.UpdateTransform();
  SceneUpdates::MeshesMoved(component.Owner());
}

void SetUpMode::Return(ComponentInstance& component) {
  PutBack(component);
  Forget(component);
}

// The entries go first, so that End will not undo the accepted move. Recording is then open just
// for the commit, which makes the whole change the one thing that reaches the history.
void SetUpMode::Keep(const std::vector<ComponentInstance*>& components, MoveRecorder& move) {
  for (const ComponentInstance* component : components) Forget(*component);
  UndoManager::Instance().SetIsIgnoringMoveActions(false);
  move.Commit();
  UndoManager::Instance().SetIsIgnoringMoveActions(true);
}

// The entry is erased before abandon runs, so a callback that calls PutBack or Return for this
// component finds nothing to restore. The reference is taken beforehand because erasing
// invalidates the iterator.
void SetUpMode::OnComponentRemoved(int instanceId) {
  const auto removed = std::ranges::find_if(
      borrowed_, [=](const Borrowed& entry) { return entry.component && entry.component->InstanceId() == instanceId; });
  if (removed == borrowed_.end()) return;
  ComponentInstance& component = *removed->component;
  borrowed_.erase(removed);
  actions_.abandon(component);
}

// The page's toggle -------------------------------------------------------------------------------------

void SetUpMode::JoinToolToggles(InteractionMenuToggle& toggle) {
  InteractionMenuManager::Instance->AddToInteractionToggleGroup(ToolGroupKey(), &toggle);
}

// Uses the toggle's own group key instead of asking for the layout's current one, and does nothing
// once the menu or the group is gone.
void SetUpMode::LeaveToolToggles(InteractionMenuToggle* toggle) {
  InteractionMenuManager* menu = InteractionMenuManager::Instance;
  const std::string key = toggle ? toggle->GroupKey() : "";
  if (menu && menu->HasInteractionToggleGroup(key)) menu->RemoveFromInteractionToggleGroup(key, toggle);
}

}  // namespace brindlow
