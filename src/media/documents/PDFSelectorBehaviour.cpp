#include "media/documents/PDFSelectorBehaviour.h"

#include "engine/data/Fields.h"
#include "media/documents/PDFSelector.h"
#include "ui/panels/PanelsManager.h"

namespace brindlow {

COMPONENT(PDFSelectorBehaviour, BASE(BasePanelBehaviour))

namespace {

// Metres from the menu: above and before the list of panels, clear of the place where documents open.
constexpr engine::Vec3 kOffset(-0.52f, 0.32f, -0.12f);

void PlaceBesideMenu(engine::SceneObject& panel) {
  const InteractionMenuManager* menu = InteractionMenuManager::Instance;
  if (!menu || !menu->Owner().IsActiveInHierarchy()) return;
  panel.SetPosition(menu->Owner().Position() + menu->Owner().Rotation() * kOffset);
}

}  // namespace

void PDFSelectorBehaviour::OnStart() {
  InitialisePanel();
  SetSummonPanelAction([this] {
    PlaceBesideMenu(Owner());
    if (IsShowing() && PDFSelector::Instance) PDFSelector::Instance->Refresh();
  });
  SetPanelIsShowing(false);
  MovePanelWithMenu(Owner(), true, nullptr);
}

}  // namespace brindlow
