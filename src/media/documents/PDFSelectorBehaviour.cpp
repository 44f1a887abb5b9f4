#include "media/documents/PDFSelectorBehaviour.h"

#include "engine/data/Fields.h"
#include "ui/panels/PanelsManager.h"

namespace brindlow {

COMPONENT(PDFSelectorBehaviour, BASE(BasePanelBehaviour))

namespace {

constexpr float kOffset = 0.3f;  // metres: clear of the menu's column of buttons

void PlaceBesideMenu(engine::SceneObject& panel) {
  const InteractionMenuManager* menu = InteractionMenuManager::Instance;
  if (!menu || !menu->Owner().IsActiveInHierarchy()) return;
  panel.SetPosition(menu->Owner().Position() + menu->Owner().Rotation() * engine::kRight * kOffset);
}

}  // namespace

void PDFSelectorBehaviour::OnStart() {
  InitialisePanel();
  SetSummonPanelAction([this] { PlaceBesideMenu(Owner()); });
  SetPanelIsShowing(false);
  MovePanelWithMenu(Owner(), true, nullptr);
}

}  // namespace brindlow
