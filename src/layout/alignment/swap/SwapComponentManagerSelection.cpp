// Picking the component to swap, and the outlines on it and on the others of its model.
#include "engine/core/World.h"
#include "input/gestures/GestureHandler.h"
#include "input/gestures/GestureManager.h"
#include "input/pointer/GazeManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "layout/alignment/AlignmentManager.h"
#include "layout/alignment/swap/panels/SwapComponentPanel.h"
#include "layout/alignment/swap/SwapComponentManager.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/ComponentPicker.h"
#include "layoutmodel/components/SceneUpdates.h"
#include "layoutmodel/swap/OriginalComponentModel.h"
#include "manipulation/box/ManipulationManager.h"
#include "model/outline/OutlineExt.h"

namespace brindlow {

using engine::SceneObject;

namespace {

// Time per frame for outlining matching components. The rest of the queue waits for the next
// frame.
constexpr double kHighlightSliceMilliseconds = 1;

// Sceneries, figures and scans have no alternatives. For a split-off part this gives its component.
ComponentInstance* SwappableUnderPointer() {
  const PickedComponent picked = ComponentPicker::UnderRay(GazeManager::Instance->PointerRay());
  if (!picked.IsComponent()) return nullptr;
  const SceneObject* root = picked.Instance->RootTransform;
  // The parts of a split component share a root, and the component is read from there. Without a
  // root the picked instance stands for itself.
  ComponentInstance* component = root ? root->Get<ComponentInstance>() : picked.Instance;
  if (!component || !component->CADFile() || component->CADFile()->IsPosedModel || !component->MeshNodeVM())
    return nullptr;
  // Pointing at a shown alternative gives the component it stands in for, so currentInstance_ does
  // not become an alternative.
  return &component->Original();
}

bool IsAligning() {
  return AlignmentManager::Instance && AlignmentManager::Instance->AlignmentActive();
}

SceneObject& ShownRoot(ComponentInstance& component) {
  // The alternative's object if the component is swapped, else its own. Outlines go on this one,
  // because the other is hidden.
  return OriginalComponentModel::ShownFor(component).Owner();
}

void RemoveOutline(engine::Ref<OutlineExt>& outline) {
  if (!outline) return;
  outline->SetEnabled(false);
  // The exchange empties the caller's reference as the object is handed over, so the next check
  // sees no outline.
  engine::World::Get().Destroy(std::exchange(outline, nullptr).Get());
}

void SetLook(OutlineExt* outline, engine::Color colour, float width) {
  // SetOutlineProperties also runs when nothing is selected, so a missing outline is normal.
  if (!outline) return;
  outline->SetOutlineColor(colour);
  outline->SetOutlineWidth(width);
}

}  // namespace

// Picking ---------------------------------------------------------------------------------------------

void SwapComponentManager::SetSelectionMode(bool isOn) {
  // Switching to the current mode does nothing, which keeps OnSelectionMade from being added to
  // the trigger twice.
  if (std::exchange(monitoringSelection_, isOn) == isOn) return;
  ButtonEvent& trigger = GestureManager::Instance->PrimaryControllerGestureHandler()->TriggerPressed;
  if (!isOn) {
    trigger.RemoveAll(this);
    // The selection and its outline stay when picking ends. The minimap is rendered again in the
    // next OnUpdate.
    isMinimapStale_ = true;
    return;
  }
  if (IsAligning()) AlignmentManager::Instance->EndAlignment();
  // Must precede the clearing below, which may remove an outline and render the minimap. Reset
  // afterwards, the flag would allow a second rendering at the next hover.
  minimapCleared_ = false;
  ClearCurrentSelection();
  trigger.Add(this, &SwapComponentManager::OnSelectionMade);
}

void SwapComponentManager::TrackPointer() {
  ComponentInstance* hovered = SwappableUnderPointer();
  // Outline and panel change only when the pointer moves to another component or off the last one,
  // not in each frame.
  if (hovered == currentInstance_.Get()) return;
  currentInstance_ = hovered;
  ChangeOutlineOnSelectedComponent();
  // False marks a component that is merely pointed at; OnSelectionMade passes true for the one
  // picked.
  swapComponentPanel_->SetSelectedComponentInstance(hovered, false);
}

void SwapComponentManager::OnSelectionMade() {
  if (!currentInstance_) return ClearCurrentSelection();
  // Such a press is meant for a panel, even if a component lies behind it.
  if (GazeManager::Instance->PointerRay()->IsOnUI()) return;
  swapComponentPanel_->SetSelectedComponentInstance(currentInstance_, true);
  HighlightMatchingComponents();
}

void SwapComponentManager::ClearCurrentSelection() {
  // The "swap all" setting is kept, so the next component that is picked has its matches outlined
  // again.
  currentInstance_ = nullptr;
  ReplaceOutline(nullptr);
  ClearMatchingComponents();
  swapComponentPanel_->ClearPanels();
  swapComponentPanel_->SetSelectedComponentInstance(nullptr, false);
}

void SwapComponentManager::SwapComponentInteractionBlocked() {
  if (!swapComponentPanel_) return;  // tools also end when the scene is closed
  // Asks both tools, whichever of them changed. If alignment ends while manipulation is still on,
  // the panel stays blocked.
  swapComponentPanel_->SetInteractionModeBlockingPanelState(ManipulationManager::Instance->ManipulationOn() ||
                                                            IsAligning());
}

// The outline of the selection ----------------------------------------------------------------------------

void SwapComponentManager::ChangeOutlineOnSelectedComponent() {
  ReplaceOutline(currentInstance_ ? &ShownRoot(*currentInstance_) : nullptr);
}

void SwapComponentManager::ReplaceOutline(SceneObject* object) {
  // Nothing to do if the outline is on this object already, or if there is neither an outline nor
  // an object.
  if (object == (outline_ ? &outline_->Owner() : nullptr)) return;
  RemoveOutline(outline_);
  // Happens once per picking, after the old outline is removed and before a new one is added, so
  // the minimap is rendered without either.
  if (monitoringSelection_ && !std::exchange(minimapCleared_, true)) SceneUpdates::RenderMinimap();
  if (object) outline_ = object->Add<OutlineExt>();
  SetOutlineProperties();
}

void SwapComponentManager::SetOutlineProperties() {
  SetLook(outline_, outlineColour_, outlineWidth_);
}

void SwapComponentManager::ChangeOutlineProperties(engine::Color colour, float width) {
  outlineColour_ = colour;
  outlineWidth_ = width;
  SetOutlineProperties();
}

// The other components of its model -----------------------------------------------------------------------

void SwapComponentManager::SetSelectAll(bool active) {
  swapAllMatching_ = active;
  // Serves both directions: the outlines are removed first, and new ones are queued only if the
  // setting is on.
  HighlightMatchingComponents();
}

void SwapComponentManager::HighlightMatchingComponents() {
  // Empties the queue as well, so components waiting from an earlier selection are not outlined
  // for this one.
  ClearMatchingComponents();
  if (!swapAllMatching_ || !currentInstance_) return;
  for (ComponentInstance* matching : BaseComponentManager::Instance->GetMatchingComponentInstances(*currentInstance_))
    waitingHighlights_.emplace_back(matching);
}

void SwapComponentManager::ComponentLoaded(int instanceId) {
  // While picking, currentInstance_ is only what the pointer is on, so its matches are not
  // outlined yet. Negative ids are alternatives, which get their outline through the component
  // they replace.
  if (!swapAllMatching_ || !currentInstance_ || monitoringSelection_ || instanceId < 0) return;
  ComponentInstance* loaded = FindComponent(instanceId);
  if (loaded && loaded->ModelId() == currentInstance_->ModelId()) waitingHighlights_.emplace_back(loaded);
}

void SwapComponentManager::HighlightWaitingComponents() {
  if (waitingHighlights_.empty()) return;
  // The time is checked before each component, so one that takes long can overrun the slice but no
  // further one is begun.
  for (const engine::TimeSlice slice(kHighlightSliceMilliseconds); !waitingHighlights_.empty() && !slice.IsSpent();) {
    // A component may have been removed while it waited; its empty reference is simply dropped.
    if (ComponentInstance* component = waitingHighlights_.front()) HighlightMatchingComponent(*component);
    waitingHighlights_.pop_front();
  }
}

void SwapComponentManager::HighlightMatchingComponent(ComponentInstance& component) {
  SceneObject& target = ShownRoot(component);
  engine::Ref<OutlineExt>& outline = matchingOutlines_[component.InstanceId()];
  // A component can be queued more than once, and this makes the repeat harmless. After a swap the
  // target differs, so the outline is removed from the old object and added to the one now shown.
  if (outline && &outline->Owner() == &target) return;
  RemoveOutline(outline);
  outline = target.Add<OutlineExt>();
  SetLook(outline, matchingComponentsOutlineColour_, outlineWidth_);
}

void SwapComponentManager::ClearMatchingComponents() {
  // The map holds mere references, so clearing it alone would leave the outlines on their objects.
  for (auto& [id, outline] : matchingOutlines_) RemoveOutline(outline);
  matchingOutlines_.clear();
  waitingHighlights_.clear();
}

}  // namespace brindlow
