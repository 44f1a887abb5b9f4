#include "layout/editing/panels/AddComponentPanel.h"

#include "engine/app/DesktopView.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "layoutmodel/LayoutState.h"
#include "ui/menu/InteractionMenuManager.h"
#include "ui/panels/PanelPlacement.h"

namespace brindlow {

COMPONENT(AddComponentPanel, BASE(BasePanelBehaviour), FIELD(browser_).Required())

void AddComponentPanel::OnWake() {
  if (Instance) Instance->DestroyPanel();
  Instance = this;
  InitialisePanel();
  SetSummonPanelAction([this] { StandBesideMenu(); });
  LayoutState::Instance().Unloading.Add(this, [this] { DestroyPanel(); });  // it hangs in the menu's scene now

  InteractionMenuManager& menu = *InteractionMenuManager::Instance;
  menu.SetAddComponentPanel(this);
  menu.MenuModeChanged.Add(this, &AddComponentPanel::OnMenuModeChanged);
  menu.SetInteractionMenuMode(menu.InteractionMenuMode());
}

void AddComponentPanel::OnEnable() {
  browser_->SetActive(true);  // it switches itself off when it is closed
}

void AddComponentPanel::OnMenuModeChanged(InteractionMenuMode mode) {
  SetPanelIsAvailable(mode == InteractionMenuMode::SingleUserLayouts ||
                      mode == InteractionMenuMode::MultiUserHostLayouts);
}

// Panels open a metre ahead, where this one would cover the menu and the component that it adds. A window has
// too little room on the left, so there it stands on the right, behind the menu's rows.
void AddComponentPanel::StandBesideMenu() {
  constexpr float kDegreesLeft = 47;
  constexpr engine::Vec3 kInWindow(0.45f, 0, 1.15f);
  if (engine::DesktopView::IsInUse()) return PlaceFromEyes(*this, kInWindow);
  const engine::Camera* camera = engine::Camera::Main();
  if (!camera) return;
  const engine::SceneObject& head = camera->Owner();
  Owner().SetPosition(head.Position() + engine::FromAngles({0, head.Angles().y - kDegreesLeft, 0}) * engine::kForward);
}

void AddComponentPanel::DestroyPanel() {
  if (InteractionMenuManager* menu = InteractionMenuManager::Instance) menu->MenuModeChanged.RemoveAll(this);
  BasePanelBehaviour::DestroyPanel();
}

}  // namespace brindlow
