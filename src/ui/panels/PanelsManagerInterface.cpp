/*
 * Keeps the panel list in step with the manager's panels and lays the shown ones out in arcs
 * around the user. On waking the list links itself to the manager and closes; UpdateInterface then
 * fills a growing pool of rows. AutoSortAllPanels swings panels into place on a temporary pivot,
 * and DetermineRotation looks ahead for the angle at which each ring starts.
 */
#include "ui/panels/PanelsManagerInterface.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "engine/scene/Template.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Sprite.h"
#include "ui/menu/InteractionMenuManager.h"
#include "ui/panels/BasePanelBehaviour.h"
#include "ui/panels/PanelInterfaceListRow.h"
#include "ui/panels/PanelsManager.h"
#include "ui/panels/PanelTransformManager.h"
#include "ui/space/BuriedCanvasHandler.h"

using namespace engine;

namespace brindlow {

COMPONENT(PanelsManagerInterface, FIELD(panelsParent_).Required(), FIELD(row_), FIELD(rowParent_).Required(),
          FIELD(panelShowingIcon_), FIELD(panelHiddenIcon_), FIELD(startingRingHeight_), FIELD(dynamicMaxWidth_),
          METHOD(AutoSortAllPanels))

namespace {

constexpr float SCREEN_TO_METERS_HEIGHT = 1000;
constexpr float AUTO_SORT_FULL_ROTATION = 180;
constexpr float ADDITIONAL_WIDTH_SPACING = 100;  // degrees for each metre of a panel's width
constexpr float kRingRadius = 1.35f;             // metres: behind the menu and the list, which stay in reach

// The look-ahead and the placing share this test, so they count the same panels. One that is gone,
// hidden or locked takes no room.
bool IsSorted(const BasePanelBehaviour* panel) {
  return panel && panel->IsShowing() && !panel->IsLocked() && panel->FullPanelRectTransform();
}

}  // namespace

void PanelsManagerInterface::OnWake() {
  Initialise();
}

void PanelsManagerInterface::Initialise() {
  // Without a manager nothing is marked as done, so a later call can still do the work.
  if (hasInitialised_ || !PanelsManager::Instance) return;
  hasInitialised_ = true;
  for (SceneObject* child : std::vector(rowParent_->Children().begin(), rowParent_->Children().end()))
    if (child->Get<PanelInterfaceListRow>()) Owner().World().Destroy(child);
  panelsManager_ = PanelsManager::Instance;
  panelsManager_->LinkInterface(this);
  Owner().SetActive(false);
}

void PanelsManagerInterface::OnEnable() {
  PanelsManager::DisplayChanged(true);
}

void PanelsManagerInterface::OnDisable() {
  PanelsManager::DisplayChanged(false);
}

void PanelsManagerInterface::UpdateInterface() {
  if (!panelsManager_) panelsManager_ = PanelsManager::Instance;
  const PanelsManager::Panels panels = panelsManager_->GetAvailablePanelsSorted();
  for (size_t i = 0; i < panels.size(); ++i) {
    if (instantiatedRows_.size() <= i) {
      instantiatedRows_.emplace_back(row_->Make(rowParent_)->Get<PanelInterfaceListRow>());
      instantiatedRows_[i]->LinkPanelsManagerInterface(this);
    }
    instantiatedRows_[i]->SetLinkedPanel(panels[i]);
  }
  // Rows are reused by index: after five panels and then three, rows 3 and 4 are unlinked but kept
  // for later.
  for (size_t i = panels.size(); i < instantiatedRows_.size(); ++i) instantiatedRows_[i]->UnlinkPanel();
}

// Adds up half the width of each sorted panel after the first, as a negative angle, and stops
// before it passes -90. With five panels of 0.8 m each half is 40 degrees: -40, -80, then -120 is
// too far, so the ring starts at -80.
float PanelsManagerInterface::DetermineRotation(int panelStart) const {
  float sum = 0;
  bool isFirst = true;
  const auto& panels = panelsManager_->AllPanels();
  for (size_t i = panelStart; i < panels.size(); ++i) {
    if (!IsSorted(panels[i])) continue;
    if (std::exchange(isFirst, false)) continue;
    const float half = panels[i]->Width() * 0.5f * ADDITIONAL_WIDTH_SPACING;
    sum -= half;
    if (sum < -90) return sum + half;
  }
  return sum;
}

void PanelsManagerInterface::AutoSortAllPanels() {
  // Sorting has to work on the places where panels were put, not where they were brought nearer to
  // the eyes.
  BuriedCanvasHandler::PlacePanel(panelsManager_->Owner(), [this] { PlaceOnRings(); });
}

void PanelsManagerInterface::PlaceOnRings() {
  const Camera* camera = Camera::Main();
  if (!camera || !InteractionMenuManager::Instance || !PanelTransformManager::Instance) return;
  const SceneObject& eyes = camera->Owner();
  const SceneObject& menu = InteractionMenuManager::Instance->Owner();
  SceneObject* pivot = Owner().World().Create("Panels pivot");

  Vec3 place;
  if (glm::distance(Owner().Position(), eyes.Position()) > 1) {
    pivot->SetPosition(eyes.Position());
    place = eyes.Position() + eyes.Forward() * kRingRadius;
  } else {
    pivot->SetPosition(menu.Position() + menu.Forward());
    place = menu.Position();
  }
  place.y = menu.Position().y + startingRingHeight_;

  float angle = DetermineRotation(0);
  float ringStart = angle;
  float rowHeight = 0;
  bool isFirst = true;
  const PanelsManager::KeptPanels panels = panelsManager_->AllPanels();
  for (size_t i = 0; i < panels.size(); ++i) {
    if (!IsSorted(panels[i])) continue;
    SceneObject& panel = panels[i]->Owner();
    const float height = panels[i]->FullPanelRectTransform()->Size().y;
    if (height / SCREEN_TO_METERS_HEIGHT > rowHeight) rowHeight = height * panel.LocalScale().x;
    if (panel.IsActiveInHierarchy()) {
      panel.SetPosition(place);
      panel.SetParent(pivot);
    }
    angle += std::exchange(isFirst, false) ? 0 : panels[i]->Width() * ADDITIONAL_WIDTH_SPACING + 2;
    // From a start of -80 and with a width of 180 the limit is 100: panels of 0.8 m stand at -80,
    // 2 and 84, and the fourth, at 166, opens the next ring.
    if (angle > dynamicMaxWidth_ + ringStart) {
      place.y += rowHeight;
      angle = ringStart = DetermineRotation(static_cast<int>(i));
      panel.SetPosition(place);
      dynamicMaxWidth_ = AUTO_SORT_FULL_ROTATION;
      rowHeight = 0;
    }
    // The panel joined the pivot at `place` after the earlier turns, so only this turn by `angle`
    // moves it, although the pivot's own rotation adds up.
    pivot->SetLocalRotation(AngleAxis(angle, kUp) * pivot->LocalRotation());
    // It has to leave the pivot before the next turn, and before the pivot is destroyed.
    panel.SetParent(PanelTransformManager::Instance->PanelsContainer());
  }
  Owner().World().Destroy(pivot);
}

}  // namespace brindlow
