/*
 * Ties a menu cell, a selection toggle and the pages together, while SwapComponentManager does the
 * selecting. Initialise has to run before selection mode is used, as it stores the manager and
 * starts listening to the menu. A picked component is kept in selectedComponent_ and handed to the
 * open page, both when it is picked and when another page is opened.
 */
#include "layout/alignment/swap/panels/SwapComponentPanel.h"

#include "engine/data/Fields.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiText.h"
#include "layout/alignment/swap/panels/SwapComponentConfigurationPanel.h"
#include "layout/alignment/swap/panels/SwapComponentContentPanel.h"
#include "layout/alignment/swap/panels/SwapComponentLinkingPanel.h"
#include "layout/alignment/swap/SwapComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "ui/menu/InteractionMenuToggle.h"
#include "ui/panels/PanelPlacement.h"

namespace brindlow {

COMPONENT(SwapComponentPanel, BASE(BasePanelBehaviour), FIELD(interactionMenuToggle_),
          FIELD(selectionModeToggle_).Required(), FIELD(backButton_).Required(), FIELD(selectedPartText_).Required(),
          FIELD(modeButtons_).Required(), FIELD(swapComponentLinkingPanel_).Required(),
          FIELD(swapComponentContentPanel_).Required(), FIELD(swapComponentConfigurationPanel_).Required(),
          FIELD(passiveUserBlockingPanel_).Required(), FIELD(interactionModeBlockingPanel_), METHOD(OverviewMenu),
          METHOD(LinkingMenu), METHOD(SwappingMenu), METHOD(ConfigurationsMenu), METHOD(SetSelectionMode))

void SwapComponentPanel::Initialise(SwapComponentManager& manager, bool swapComponentEnabled) {
  // A second call returns here, so the listeners below are added only once. The disabled case
  // returns before the manager is stored and therefore doesn't count as initialised.
  if (swapComponentManager_) return;
  assert(interactionMenuToggle_);
  if (!swapComponentEnabled) {
    interactionMenuToggle_->SetSelectableActiveState(false);
    return Owner().SetActive(false);
  }
  Instance = this;
  swapComponentManager_ = &manager;
  InitialisePanel();
  OpenBesideMenu(*this);
  InteractionMenuManager::Instance->MenuModeChanged.Add(this, &SwapComponentPanel::OnMenuModeChanged);
  interactionMenuToggle_->Changed.Add(this, &SwapComponentPanel::OnCellChanged);
  SetPanelIsAvailable(true);
  // The manager is already stored, so this also clears the selection and switches the cell off.
  // The panel thus starts hidden, with nothing picked.
  SetPanelIsShowing(false);
  OverviewMenu();
}

// The cell of the menu ----------------------------------------------------------------------------------

void SwapComponentPanel::EstablishActionGroupLinking(const std::string& key) {
  InteractionMenuManager::Instance->AddToInteractionToggleGroup(key, interactionMenuToggle_.Get());
}

void SwapComponentPanel::DisbandActionGroupLinking(const std::string& key) {
  InteractionMenuManager::Instance->RemoveFromInteractionToggleGroup(key, interactionMenuToggle_.Get());
}

void SwapComponentPanel::OnCellChanged(bool isOn) {
  // A cell that already agrees with the panel needs no work, so a change of the cell that follows
  // from hiding the panel doesn't hide it a second time.
  if (isOn != IsShowing()) SetPanelIsShowing(isOn);
}

void SwapComponentPanel::SetPanelIsShowing(bool isShowing) {
  BasePanelBehaviour::SetPanelIsShowing(isShowing);
  // Until Initialise has stored the manager there is no selection to clear, and hiding ends with
  // the base class.
  if (isShowing || !swapComponentManager_) return;
  SetSelectionToggleState(false);
  swapComponentManager_->ClearSelection();
  if (interactionMenuToggle_) interactionMenuToggle_->SetToggleState(false, false);
}

// Pages -----------------------------------------------------------------------------------------------

void SwapComponentPanel::ChangeSwapComponentMode(CurrentMenuMode mode) {
  using enum CurrentMenuMode;
  currentMenuMode_ = mode;
  // The host can pick on the overview, linking and swapping pages. The configuration page has no
  // use for a selected component.
  const bool canSelect = isHost_ && mode != Configuration;
  // Switched off before its object is hidden, so that the toggle doesn't stay on where the user
  // can't reach it.
  if (!canSelect) SetSelectionToggleState(false);
  selectionModeToggle_->Owner().SetActive(canSelect);
  selectedPartText_->Owner().SetActive(canSelect);
  backButton_->SetActive(mode != Overview);
  modeButtons_->SetActive(mode == Overview);
  swapComponentLinkingPanel_->Owner().SetActive(mode == Linking);
  swapComponentContentPanel_->Owner().SetActive(mode == Swapping);
  swapComponentConfigurationPanel_->Owner().SetActive(mode == Configuration);
  // Needs the mode stored above. It brings the opened page up to date with a component that was
  // picked while another page was showing.
  FillPage();
}

void SwapComponentPanel::FillPage() {
  if (currentMenuMode_ == CurrentMenuMode::Linking) LinkingPanel().SetSelectedComponentInstance(selectedComponent_);
  if (currentMenuMode_ == CurrentMenuMode::Swapping) ContentPanel().SetSelectedComponentInstance(selectedComponent_);
}

void SwapComponentPanel::ClearPanels() {
  // Both pages are emptied, open or not, but selectedComponent_ is kept, so the next FillPage
  // shows that component again.
  LinkingPanel().ClearPanel();
  ContentPanel().ClearPanel();
}

// Selection -------------------------------------------------------------------------------------------

// The panel may have been opened from the list of panels, while another tool has the trigger.
void SwapComponentPanel::SetSelectionMode(bool isOn) {
  if (isOn) interactionMenuToggle_->SetToggleState(true, false);
  swapComponentManager_->SetSelectionMode(isOn);
}

void SwapComponentPanel::SetSelectionToggleState(bool isOn) {
  selectionModeToggle_->SetOn(isOn);
}

void SwapComponentPanel::SetSelectedComponentInstance(ComponentInstance* component, bool componentSelected) {
  // Pointing at a component drops the one picked before. The open page keeps its rows meanwhile,
  // since only a pick gets as far as FillPage.
  selectedComponent_ = componentSelected ? component : nullptr;
  selectedPartText_->SetText(component ? component->Owner().Name() : "");
  if (!componentSelected) return;
  // One pick ends the selecting. A null component passed as selected comes this way too and clears
  // the open linking or swapping page.
  SetSelectionToggleState(false);
  FillPage();
}

void SwapComponentPanel::SetPanelHostDisplayState(bool isHost) {
  isHost_ = isHost;
  // isHost_ has to be set before this, because the selection controls are shown or hidden by it. A
  // host stays on the current page, which is filled again, and other users are sent back to the
  // overview.
  ChangeSwapComponentMode(isHost ? currentMenuMode_ : CurrentMenuMode::Overview);
  passiveUserBlockingPanel_->SetActive(!isHost);
}

void SwapComponentPanel::SetInteractionModeBlockingPanelState(bool isBlocking) {
  // The blocking panel may be absent, but the toggle is switched off either way. Unblocking
  // doesn't switch it on again.
  if (interactionModeBlockingPanel_) interactionModeBlockingPanel_->SetActive(isBlocking);
  if (isBlocking) SetSelectionToggleState(false);
}

}  // namespace brindlow
