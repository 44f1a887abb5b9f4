/*
 * Shows a button for each tool and an unequip button, and keeps them in step with the shared
 * toolbox. A press only asks the toolbox for a change; the buttons are switched in the handler of
 * EquipStateChanged, not by the press itself. The panel also monitors the steps, so that loading
 * one can put the tool away.
 */
#include "guides/ui/GuideToolPanel.h"

#include "engine/data/Fields.h"
#include "engine/ui/Button.h"
#include "guides/hands/tools/Tool.h"
#include "guides/hands/TooltipHandler.h"
#include "guides/model/GuidesManager.h"
#include "guides/model/StepTracker.h"
#include "guides/objects/Toolbox.h"
#include "guides/ui/GuidesUI.h"

namespace brindlow {

FIELDS(ToolButton, FIELD(Tool), FIELD(Button).Required())
COMPONENT(GuideToolPanel, FIELD(toolPanelObj_).Required(), FIELD(unequipButton_).Required(), FIELD(toolButtons_),
          METHOD(SetToolPanelActive), METHOD(UnequipButtonPressed))

void GuideToolPanel::OnWake() {
  if (!Instance) Instance = this;
  toolPanelObj_->SetActive(false);
  for (const ToolButton& entry : toolButtons_)
    entry.Button->Clicked.Add(this, [this, tool = entry.Tool] { ToolButtonPressed(tool); });
}

void GuideToolPanel::OnStart() {
  StepTracker::Instance->StartMonitoring(this);
  Toolbox::Instance->EquipStateChanged.Add(this, &GuideToolPanel::OnEquipStateChanged);
  // Called once by hand, so that the buttons match the toolbox before its first event.
  OnEquipStateChanged();
}

void GuideToolPanel::SetToolPanelActive(bool active) {
  if (active) GuidesUI::Instance->PlacePopUp(*toolPanelObj_, [this] { SetToolPanelActive(false); });
  toolPanelObj_->SetActive(active);
  TooltipHandler::HideTooltip();
}

void GuideToolPanel::ToolButtonPressed(GuidesTool tool) {
  Toolbox::Instance->EquipTool(tool);
}

void GuideToolPanel::UnequipButtonPressed() {
  Toolbox::Instance->RemoveEquippedTool();
}

void GuideToolPanel::OnEquipStateChanged() {
  const Tool* equipped = Toolbox::Instance->EquippedTool();
  unequipButton_->SetActive(equipped != nullptr);
  // With empty hands the first test already holds for each entry, so all buttons show and the null
  // pointer isn't read.
  for (const ToolButton& entry : toolButtons_)
    entry.Button->Owner().SetActive(!equipped || equipped->ToolType() != entry.Tool);
}

void GuideToolPanel::LoadAStep(engine::Guid) {
  // Outside author mode the tool stays in the hand from step to step.
  if (!GuidesManager::Instance->IsAuthorMode()) return;
  toolPanelObj_->SetActive(false);
  UnequipButtonPressed();
}

}  // namespace brindlow
