/*
 * Shows a panel in the list and passes presses on to it. SetLinkedPanel ties row and panel to each
 * other, copies the panel's state into the controls and listens to the lock toggle in its title
 * bar. LinkPanelsManagerInterface has to come before that, since the show and hide icons are taken
 * from the list.
 */
#include "ui/panels/PanelInterfaceListRow.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "ui/panels/BasePanelBehaviour.h"
#include "ui/panels/PanelsManager.h"
#include "ui/panels/PanelsManagerInterface.h"
#include "ui/panels/PanelTitleBar.h"
#include "ui/panels/PanelTransformManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(PanelInterfaceListRow, FIELD(panelNameText_).Required(), FIELD(panelIconImage_).Required(),
          FIELD(closeButton_).Required(), FIELD(pinStateToggle_).Required(),
          FIELD(showHideStateButtonImage_).Required(), FIELD(defaultPanelIconSprite_), METHOD(OnRowButtonPressed),
          METHOD(OnMinimiseMaximiseToggleValueChanged), METHOD(OnClosePanelButtonPressed),
          METHOD(OnLockStateToggleValueChanged))

void PanelInterfaceListRow::SetLinkedPanel(BasePanelBehaviour* panel) {
  // Has to come before linkedPanel_ changes, because the old title bar is reached through it. It
  // also keeps a panel that is linked again from being listened to twice.
  StopListening();
  linkedPanel_ = panel;
  panel->SetLinkedInterfaceListRow(this);
  panelNameText_->SetText(panel->DisplayName());
  panelIconImage_->SetSprite(panel->DisplayIcon() ? panel->DisplayIcon() : defaultPanelIconSprite_);
  closeButton_->Owner().SetActive(panel->CloseButtonActive());
  // Set quietly, because filling the row must not run the lock handler, which would move the
  // panel.
  pinStateToggle_->SetOnQuietly(panel->IsLocked());
  showHideStateButtonImage_->SetSprite(panel->IsShowing() ? panelsManagerInterface_->PanelHiddenIcon()
                                                          : panelsManagerInterface_->PanelShowingIcon());
  if (PanelTitleBar* bar = panel->PanelTitleBar())
    bar->PanelLockStateToggleChanged.Add(this, &PanelInterfaceListRow::OnLockStateToggleValueChanged);
  UpdateTemporaryBlockState();
}

void PanelInterfaceListRow::UpdateTemporaryBlockState() {
  // A row is seen only while it has a panel and that panel isn't blocked, so this also brings the
  // row back once the block is lifted.
  Owner().SetActive(linkedPanel_ && !linkedPanel_->IsTempBlocked());
}

void PanelInterfaceListRow::StopListening() {
  if (linkedPanel_ && linkedPanel_->PanelTitleBar())
    linkedPanel_->PanelTitleBar()->PanelLockStateToggleChanged.RemoveAll(this);
}

void PanelInterfaceListRow::UnlinkPanel() {
  StopListening();
  linkedPanel_ = nullptr;
  panelNameText_->SetText("No Panel Linked");
  panelIconImage_->SetSprite(defaultPanelIconSprite_);
  Owner().SetActive(false);
}

void PanelInterfaceListRow::ToggleShowing() {
  // A closed panel is not available, so a press can't bring it back from here.
  if (linkedPanel_ && linkedPanel_->IsAvailable()) linkedPanel_->SetPanelIsShowing(!linkedPanel_->IsShowing());
}

void PanelInterfaceListRow::OnClosePanelButtonPressed() {
  if (linkedPanel_) linkedPanel_->ClosePanel();
}

void PanelInterfaceListRow::OnLockStateToggleValueChanged(bool isLocked) {
  BasePanelBehaviour* panel = linkedPanel_;
  if (!panel) return;
  const PanelTransformManager* free = PanelTransformManager::Instance;
  // Without a transform manager there is no container to name, and null is passed.
  MovePanelWithMenu(panel->Owner(), isLocked, free ? free->PanelsContainer() : nullptr);
  panel->SetIsLocked(isLocked);
  // The change may come from the row or from the title bar, so both toggles are set to agree.
  pinStateToggle_->SetOn(isLocked);
  if (panel->PanelTitleBar()) panel->PanelTitleBar()->LockToggle()->SetOn(isLocked);
}

}  // namespace brindlow
