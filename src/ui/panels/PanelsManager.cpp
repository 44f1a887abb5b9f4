/*
 * Keeps the list of linked panels, refreshes the interface that shows them and gives a summoned
 * panel its place. Linking and unlinking change the list and update the interface at once. The
 * parent for panels comes from the scene data or from LinkInterface and should be known before
 * LinkPanel runs, because panels linked earlier aren't moved under it later. Destroyed panels
 * leave empty references in the list, which readers skip and GetAvailablePanelsSorted removes.
 */
#include "ui/panels/PanelsManager.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/data/Text.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "shell/SceneObjectExtensions.h"
#include "ui/menu/MenuPinBehaviour.h"
#include "ui/panels/BasePanelBehaviour.h"
#include "ui/panels/PanelsManagerInterface.h"
#include "ui/panels/PanelTransformManager.h"
#include "ui/space/BuriedCanvasHandler.h"

using namespace engine;

namespace brindlow {

COMPONENT(PanelsManager, FIELD(panelsParent_), FIELD(interface_), FIELD(allPanels_),
          METHOD(SetPanelsDisplayActiveState))

namespace {

bool Contains(const PanelsManager::KeptPanels& panels, const BasePanelBehaviour* panel) {
  return std::ranges::find(panels, panel, &Ref<BasePanelBehaviour>::Get) != panels.end();
}

// A shown panel that stands just where `panel` has come steps aside.
void MakeRoomFor(const BasePanelBehaviour* panel, const SceneObject& eyes, PanelsManager::Panels others) {
  constexpr float kSamePlace = 0.16f;
  // `others` is a copy that loses one panel with each call. So a panel that has stepped aside
  // isn't moved again, and the chain ends at the latest when the list is empty.
  std::erase(others, panel);
  for (BasePanelBehaviour* other : others) {
    if (!other->IsShowing() || glm::distance(other->Owner().Position(), panel->Owner().Position()) > kSamePlace)
      continue;
    other->Owner().SetPosition(other->Owner().Position() + eyes.Rotation() * PanelsManager::kStepAside);
    // The one that moved may now stand on a third panel, which then steps aside in its turn.
    return MakeRoomFor(other, eyes, others);
  }
}

// The list stays where the menu was put away. The user may have walked up to that place since.
bool IsMenuPutAway() {
  const InteractionMenuManager* menu = InteractionMenuManager::Instance;
  return menu && menu->CurrentFadeState() == FadeState::FullyHidden;
}

// It is so near then that a panel between the eyes and the list would hide all of it.
bool IsMenuOnHand() {
  const MenuPinBehaviour* pin = MenuPinBehaviour::Instance;
  return pin && !pin->IsPinned();
}

Vec3 PlaceBefore(const SceneObject& eyes, const PanelsManagerInterface* list) {
  if (list && !IsMenuPutAway() && !IsMenuOnHand()) {
    const Vec3 toList = list->Owner().Position() - eyes.Position();
    // A list 0.9 metres away puts the panel at 0.72, between the eyes and the list. If it is
    // farther than 1 metre, the panel goes straight ahead instead.
    if (glm::length(toList) <= 1) return eyes.Position() + toList * 0.8f;
  }
  return eyes.Position() + eyes.Forward();
}

}  // namespace

void PanelsManager::OnWake() {
  Initialise();
}

void PanelsManager::Initialise() {
  if (hasInitialised_) return;
  hasInitialised_ = true;
  Instance = this;
}

// The result is a new list, so callers may loop over it while panels are linked or unlinked. Its
// plain pointers are good only as long as the panels live.
PanelsManager::Panels PanelsManager::AllAvailablePanels() const {
  Panels available;
  for (BasePanelBehaviour* panel : allPanels_)
    if (panel && panel->IsAvailable()) available.push_back(panel);
  return available;
}

PanelsManager::Panels PanelsManager::GetAvailablePanelsSorted() {
  std::erase_if(allPanels_, [](const Ref<BasePanelBehaviour>& panel) { return !panel; });
  Panels sorted = AllAvailablePanels();
  // Panels with equal names keep the order in which they were linked.
  std::ranges::stable_sort(sorted, [](const BasePanelBehaviour* a, const BasePanelBehaviour* b) {
    return Compare(a->DisplayName(), b->DisplayName()) < 0;
  });
  return sorted;
}

void PanelsManager::LinkInterface(PanelsManagerInterface* list) {
  interface_ = list;
  panelsParent_ = list->PanelsParent();
  UpdateInterface();
}

void PanelsManager::UpdateInterface() {
  if (interface_) interface_->UpdateInterface();
}

void PanelsManager::SetPanelsDisplayActiveState(bool isActive) {
  if (!interface_) return;
  if (isActive)
    SceneObjectExtensions::EnsureActive(&interface_->Owner());
  else
    interface_->Owner().SetActive(false);
  UpdateInterface();
}

void PanelsManager::LinkPanel(BasePanelBehaviour* panel) {
  if (Contains(allPanels_, panel)) return;
  if (panelsParent_) {
    panel->Owner().SetParent(panelsParent_, KeepPose::Local);
    panel->Owner().SetAsLastSibling();
  } else {
    // The panel is still added to the list below; it merely keeps the parent it has.
    Log::Error("Panels Spawn Parent is null when setting parent for Panel: {}", panel->DisplayName());
  }
  allPanels_.emplace_back(panel);
  UpdateInterface();
}

void PanelsManager::UnlinkPanel(BasePanelBehaviour* panel) {
  const auto found = std::ranges::find(allPanels_, panel, &Ref<BasePanelBehaviour>::Get);
  if (found == allPanels_.end()) return;
  allPanels_.erase(found);
  UpdateInterface();
}

void PanelsManager::SummonPanel(BasePanelBehaviour* panel) {
  const auto place = [this, panel] {
    const Camera* camera = Camera::Main();
    if (camera) panel->Owner().SetPosition(PlaceBefore(camera->Owner(), interface_));
    // The panel's own action comes second, so it can replace the default place or judge it, as
    // StepAsideForMenu does. MakeRoomFor must come last, because it compares the other panels with
    // the final place.
    if (panel->SummonPanelAction()) panel->SummonPanelAction()();
    if (camera && panel->IsShowing()) MakeRoomFor(panel, camera->Owner(), AllAvailablePanels());
  };
  if (auto* face = panel->Owner().Get<Canvas>()) face->BringToFront();
  BuriedCanvasHandler::PlacePanel(Owner(), place);
}

// Returns only the panels that this call has minimised. Handing them to ShowSelectedPanels later
// brings back just those, and not the ones that were minimised before.
PanelsManager::KeptPanels PanelsManager::MinimiseAvailablePanels(const KeptPanels& panelsToKeepMaximised) {
  KeptPanels minimised;
  for (BasePanelBehaviour* panel : AllAvailablePanels()) {
    if (!panel->IsShowing() || Contains(panelsToKeepMaximised, panel)) continue;
    panel->MinimisePanel();
    minimised.emplace_back(panel);
  }
  return minimised;
}

void PanelsManager::ShowSelectedPanels(const KeptPanels& panelsToShow) {
  for (BasePanelBehaviour* panel : panelsToShow)
    if (panel) panel->ShowPanel();
}

// Keeps the pose in the world, so the panel doesn't jump when it changes parents. Without a
// PanelTransformManager a locked panel gets no parent.
void MovePanelWithMenu(SceneObject& panel, bool isLocked, SceneObject* freePanels) {
  SceneObject* withMenu = PanelTransformManager::Instance ? &PanelTransformManager::Instance->Owner() : nullptr;
  BuriedCanvasHandler::PlacePanel(withMenu ? *withMenu : panel,
                                  [&] { panel.SetParent(isLocked ? withMenu : freePanels, KeepPose::World); });
}

}  // namespace brindlow
