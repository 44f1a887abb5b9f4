/*
 * Shows one of several panels and marks its tab. SelectTab hands the tab and its panel to the
 * manager, which recolours the tabs, switches the panels and takes the header from the shown one.
 * The manager's OnStart collects the tabs, inactive ones included, before it selects the default;
 * a tab that is put below it later isn't added.
 */
#include "ui/widgets/PanelTabs.h"

#include "engine/data/Fields.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "ui/feedback/ButtonBehaviour.h"

using namespace engine;

namespace brindlow {

COMPONENT(TabbedPanel, FIELD(panelName_))
COMPONENT(PanelTab, FIELD(iSideBarPanelObject_).Required(), FIELD(bgImage_).Required(), FIELD(selectedColor_),
          FIELD(defaultColor_), METHOD(SelectTab), METHOD(SetTabEnabled), METHOD(SetTabVisible))
COMPONENT(TabbedPanelManager, FIELD(defaultTabToShowOnStart_).Required(), FIELD(header_), METHOD(ShowActiveTab))

void TabbedPanel::SetPanelActiveState(bool isActive) {
  Owner().SetActive(isActive);
}

void PanelTab::OnWake() {
  Initialise();
}

void PanelTab::Initialise() {
  // Initialising happens on waking or at the first call that needs it, whichever is earlier.
  // Without a manager above, it is repeated at each such call.
  if (sideBarManager_) return;
  sideBarManager_ = Owner().GetInParents<TabbedPanelManager>(Reach::InactiveToo);
  buttonBehaviour_ = Owner().Get<ButtonBehaviour>();
  panelRepresented_ = iSideBarPanelObject_->Get<ITabbedPanel>();
  // An alpha of 0 means that no colour was given; the image's colour must be read before
  // TabSelected changes it.
  if (selectedColor_.a == 0) selectedColor_ = bgImage_->Color();
  if (panelRepresented_) panelRepresented_->SetRespectiveTab(this);
}

ITabbedPanel* PanelTab::PanelRepresented() {
  Initialise();
  return panelRepresented_;
}

void PanelTab::SelectTab() {
  Initialise();
  if (sideBarManager_) sideBarManager_->TabSelected(this, panelRepresented_);
}

void PanelTab::TabSelected(const PanelTab* tab) {
  bgImage_->SetColor(tab == this ? selectedColor_ : defaultColor_);
}

void PanelTab::SetTabEnabled(bool isEnabled) {
  Initialise();
  buttonBehaviour_->SetInteractable(isEnabled);
}
void PanelTab::SetTabVisible(bool isVisible) {
  Owner().SetActive(isVisible);
}
bool PanelTab::IsVisible() const {
  return Owner().IsActive();
}
bool PanelTab::IsEnabled() const {
  return !buttonBehaviour_ || buttonBehaviour_->Interactable();
}

void TabbedPanelManager::OnStart() {
  for (PanelTab* tab : Owner().GetAllBelow<PanelTab>(Reach::InactiveToo)) {
    tabs_.emplace_back(tab);
    // Asking for the panel also initialises a tab that hasn't woken yet.
    panels_.emplace_back(tab->PanelRepresented());
  }
  defaultTabToShowOnStart_->SelectTab();
}

void TabbedPanelManager::TabSelected(PanelTab* selected, ITabbedPanel* panel) {
  for (PanelTab* tab : tabs_)
    if (tab) tab->TabSelected(selected);
  SwitchOnPanel(panel);
}

void TabbedPanelManager::SwitchOnPanel(ITabbedPanel* shown) {
  for (ITabbedPanel* panel : panels_)
    if (panel) panel->SetPanelActiveState(panel == shown);
  // With no panel to show, the others are hidden, but the active tab and the header stay as they
  // were.
  if (!shown) return;
  activeTab_ = shown->RespectiveTab();
  if (header_) header_->SetText(shown->PanelName());
}

void TabbedPanelManager::ShowActiveTab() {
  if (activeTab_) activeTab_->SelectTab();
}

}  // namespace brindlow
