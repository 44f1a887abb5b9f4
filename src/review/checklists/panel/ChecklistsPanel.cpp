/*
 * Ties the floating checklist panel to the menu mode and to the checklists manager. The menu mode
 * and a preference decide whether the panel is available; showing or hiding it switches the
 * manager's mode along.
 */
#include "review/checklists/panel/ChecklistsPanel.h"

#include "engine/data/Fields.h"
#include "review/checklists/ChecklistsManager.h"
#include "ui/menu/InteractionMenuManager.h"
#include "ui/panels/PanelPlacement.h"
#include "web/PreferenceManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(ChecklistsPanel, BASE(BasePanelBehaviour))

void ChecklistsPanel::Initialise(ChecklistsManager& manager) {
  InitialisePanel();
  OpenBesideMenu(*this);
  SetPanelIsShowing(false);
  InteractionMenuManager::Instance->MenuModeChanged.Add(this, &ChecklistsPanel::OnMenuModeChanged);
  // The event tells of changes from now on, so the mode that already holds is applied by hand.
  OnMenuModeChanged(InteractionMenuManager::Instance->InteractionMenuMode());
  // Stored last, so the hiding above isn't passed on to the manager during set-up.
  checklistsManager_ = &manager;
}

void ChecklistsPanel::SetPanelIsShowing(bool isShowing) {
  BasePanelBehaviour::SetPanelIsShowing(isShowing);
  if (checklistsManager_) checklistsManager_->SetModeActiveState(isShowing);
}

void ChecklistsPanel::OnMenuModeChanged(InteractionMenuMode mode) {
  const bool isInSession =
      mode == InteractionMenuMode::MultiUserHostLayouts || mode == InteractionMenuMode::MultiUserClient;
  SetPanelIsAvailable(isInSession && PreferenceManager::Instance().EnableChecklists());
}

}  // namespace brindlow
