#include "layout/editing/panels/AddComponentPanel.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "layoutmodel/LayoutState.h"
#include "ui/menu/InteractionMenuManager.h"
#include "ui/panels/PanelPlacement.h"

namespace brindlow {

COMPONENT(AddComponentPanel, BASE(BasePanelBehaviour), FIELD(browser_).Required())

namespace {

// Metres from the eyes: right of the menu's column, behind the rows that unfold, and between the first and the last.
constexpr engine::Vec3 kBesideMenu(0.31f, -0.036f, 1.22f);

}  // namespace

void AddComponentPanel::OnWake() {
  if (Instance) Instance->DestroyPanel();
  Instance = this;
  InitialisePanel();
  LayoutState::Instance().Unloading.Add(this, [this] { DestroyPanel(); });  // it hangs in the menu's scene now

  InteractionMenuManager& menu = *InteractionMenuManager::Instance;
  SetSummonPanelAction([this, rows = engine::Ref(menu.CanvasTransform())] {
    if (rows) PlaceFromEyes(*this, kBesideMenu + rows->LocalPosition());  // they hang lower in some headsets
  });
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

void AddComponentPanel::DestroyPanel() {
  if (InteractionMenuManager* menu = InteractionMenuManager::Instance) menu->MenuModeChanged.RemoveAll(this);
  BasePanelBehaviour::DestroyPanel();
}

}  // namespace brindlow
