/*
 * Ties a toggle to the interaction menu. A change made on the toggle goes to the menu and then to
 * the canvas manager, which is told the new state for the summon buttons. A state that comes from
 * outside is set quietly, so that it does not act on the menu again.
 */
#include "ui/controllers/SummonMenuButtonViewModel.h"

#include "engine/data/Fields.h"
#include "engine/ui/Toggle.h"
#include "ui/controllers/ControllerCanvasManager.h"
#include "ui/menu/InteractionMenuManager.h"

namespace brindlow {

COMPONENT(SummonMenuButtonViewModel, FIELD(summonMenuToggleContainer_).Required(), FIELD(summonMenuToggle_).Required(),
          METHOD(OnSummonMenuToggleValueChanged))

void SummonMenuButtonViewModel::SetButtonVisibility(bool isVisible) {
  summonMenuToggleContainer_->SetActive(isVisible);
  // The menu may have changed meanwhile, so the toggle is matched to it each time; a missing menu
  // counts as off.
  SetToggleState(InteractionMenuManager::Instance && InteractionMenuManager::Instance->InteractionMenuActive());
}

void SummonMenuButtonViewModel::SetToggleState(bool isOn) {
  summonMenuToggle_->SetOnQuietly(isOn);
}

void SummonMenuButtonViewModel::OnSummonMenuToggleValueChanged(bool isOn) {
  if (InteractionMenuManager* menu = InteractionMenuManager::Instance) {
    // The menu may have faded out, and then the rows alone would not bring it back.
    isOn ? menu->SetMenuActive(true, true) : menu->SetInteractionMenuActiveState(false);
  }
  if (ControllerCanvasManager* canvases = ControllerCanvasManager::Instance)
    canvases->SetSummonMenuButtonsToggleState(isOn);
}

}  // namespace brindlow
