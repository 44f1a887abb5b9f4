/*
 * Switches grabbing for both hands and looks after what they have in common. Entering the mode
 * enables the hands at the end of the frame; leaving it stops that wait, disables them and settles
 * walking at once. Walking is otherwise decided anew in each late update from the hands' use of
 * the thumbstick. A component's parent is stored under its key before it is taken, and the entry
 * is used up when it is put back.
 */
#include "layout/editing/grab/GrabManager.h"

#include "engine/data/Fields.h"
#include "input/controllers/KelvaneControllerHandler.h"
#include "input/controllers/KelvaneControllerManager.h"
#include "input/gestures/GestureManager.h"
#include "layout/editing/grab/GrabBehaviour.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layoutmodel/components/ComponentInstance.h"

namespace brindlow {

COMPONENT(GrabManager, FIELD(floorIndicator_).Required())

namespace {

constexpr ControllerHandedness kHands[] = {ControllerHandedness::Right, ControllerHandedness::Left};

}  // namespace

void GrabManager::OnWake() {
  Instance = this;
  floorIndicator_->SetActive(false);
  LayoutState::Instance().Unloading.Add(this, [this] { TerminateAllGrabs(true); });
}

void GrabManager::OnStart() {
  LayoutBehaviour& layout = *LayoutBehaviour::Instance;
  layout.SetTool(InteractionMode::ComponentGrab, this);
  layout.OnTabletopModeChanged.Add(this, [this](bool) {  // a held component would keep its size
    for (GrabBehaviour* hand : GrabBehaviours()) hand->ReleaseGrab();
  });
}

void GrabManager::OnDestroy() {
  LeaveMode();
  GestureManager* gestures = GestureManager::Instance;
  // LeaveMode() may keep walking off for a thumbstick that is still pushed, and no later update
  // would turn it on again.
  if (stopsWalking_ && gestures && !gestures->OverlayMenuActive()) gestures->SetNavigationEnabled(true);
}

GrabBehaviour* GrabManager::GrabBehaviourOf(ControllerHandedness hand) const {
  const KelvaneControllerManager* controllers = KelvaneControllerManager::Instance;
  const KelvaneControllerHandler* controller = controllers ? controllers->ControllerHandler(hand) : nullptr;
  // The cast also gives null for a controller that has another kind of grabber, or none.
  return controller ? dynamic_cast<GrabBehaviour*>(controller->GrabBehaviour()) : nullptr;
}

std::vector<GrabBehaviour*> GrabManager::GrabBehaviours() const {
  std::vector<GrabBehaviour*> behaviours;
  for (const ControllerHandedness hand : kHands)
    if (GrabBehaviour* behaviour = GrabBehaviourOf(hand)) behaviours.push_back(behaviour);
  return behaviours;
}

bool GrabManager::IsAnyHandHolding() const {
  // Tests the grab itself rather than IsGrabbing(), so one that is kept after its release while
  // the overlay menu is open counts too.
  return std::ranges::any_of(GrabBehaviours(), [](const GrabBehaviour* hand) { return hand->CurrentGrab(); });
}

// Switching -------------------------------------------------------------------------------------------

void GrabManager::EnterMode() {
  enabling_ = StartRoutine(DelayedGrabModeEnable());
}

// Delayed, so that the button press that selected the mode doesn't grab.
engine::Routine GrabManager::DelayedGrabModeEnable() {
  co_await engine::EndOfFrame();
  EnableGrab(false);
}

void GrabManager::LeaveMode() {
  // Otherwise a mode left in the frame it was entered would still enable the hands.
  enabling_.Stop();
  for (GrabBehaviour* hand : GrabBehaviours()) hand->DisableGrab();
  UpdateWalking();
}

void GrabManager::EnableGrab(bool grabOverride) {
  for (GrabBehaviour* hand : GrabBehaviours())
    if (hand->IsActive()) hand->EnabledGrab(grabOverride);
}

void GrabManager::DisableGrab() {
  for (GrabBehaviour* hand : GrabBehaviours())
    if (hand->IsActive()) hand->DisableGrab();
}

void GrabManager::TerminateGrabForHand(ControllerHandedness hand, bool isLayoutExit) {
  if (GrabBehaviour* behaviour = GrabBehaviourOf(hand)) behaviour->ForceTerminateGrabs(isLayoutExit);
}

void GrabManager::TerminateAllGrabs(bool isLayoutExit) {
  for (const ControllerHandedness hand : kHands) TerminateGrabForHand(hand, isLayoutExit);
}

// The overlay menu switches walking off and on by itself.
void GrabManager::UpdateWalking() {
  GestureManager* gestures = GestureManager::Instance;
  if (!gestures) return;
  const bool isMenuOpen = gestures->OverlayMenuActive();
  // The push that ends a choice or a grab must not walk off.
  const bool isStillPushed =
      stopsWalking_ && gestures->PrimaryControllerGestureHandler()->TouchPadValue() != engine::Vec2(0);
  // A push can prolong a stop but not begin one, since isStillPushed needs stopsWalking_ from the
  // last call. An open menu resets the flag without touching navigation, so after it closes a grab
  // that uses the thumbstick counts as a change and switches walking off again.
  const bool stops =
      !isMenuOpen && (isStillPushed || std::ranges::any_of(GrabBehaviours(), &GrabBehaviour::UsesThumbstick));
  if (std::exchange(stopsWalking_, stops) != stops && !isMenuOpen) gestures->SetNavigationEnabled(!stops);
}

// Parents ---------------------------------------------------------------------------------------------

void GrabManager::RememberParent(const ComponentInstance& component) {
  const engine::SceneObject& object = component.Owner();
  previousComponentInstancePairing_[component.Key()] = {
      object.Parent(), component.RootTransform ? std::optional(object.SiblingIndex()) : std::nullopt,
      object.LocalScale()};
}

void GrabManager::RestoreParent(ComponentInstance& component) {
  // Taking the entry out makes a second call do nothing. If the parent is gone, the component
  // stays where it is.
  const auto entry = previousComponentInstancePairing_.extract(component.Key());
  if (!entry || !entry.mapped().parent) return;
  const Place& place = entry.mapped();
  engine::SceneObject& object = component.Owner();
  object.SetParent(place.parent);
  object.SetLocalScale(place.localScale);
  // Siblings may have gone meanwhile: with index 5 and 4 children, this one included, it goes to
  // 3.
  if (place.siblingIndex) object.SetSiblingIndex(std::min(*place.siblingIndex, place.parent->ChildCount() - 1));
}

}  // namespace brindlow
