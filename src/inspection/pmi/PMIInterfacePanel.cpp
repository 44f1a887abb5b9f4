/*
 * Keeps one preview row for each registered experience and switches the panel between three
 * states: the overview, the control page of one experience, and a title alone once the last row is
 * removed. Registering makes a row and removing destroys it; selecting an experience fills the
 * control page before that page is switched on. State changes go through SetInterfaceState, which
 * sets the title and both page objects together.
 */
#include "inspection/pmi/PMIInterfacePanel.h"

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/scene/Template.h"
#include "engine/ui/UiText.h"
#include "inspection/pmi/PMIExperienceManager.h"
#include "inspection/pmi/PMIPreviewRow.h"
#include "inspection/pmi/SinglePMIControlPanel.h"
#include "shell/ExperienceState.h"
#include "ui/panels/PanelPlacement.h"

namespace brindlow {

COMPONENT(PMIInterfacePanel, BASE(BasePanelBehaviour), FIELD(titleText_).Required(),
          FIELD(pmiOverviewPanel_).Required(), FIELD(pmiPreviewRowParent_).Required(), FIELD(rowTemplate_).Required(),
          FIELD(singlePMIControlPanel_).Required(), METHOD(OnBackButtonPressed))

void PMIInterfacePanel::Initialise() {
  InitialisePanel();
  titleText_->SetHasTags(false);
  SetInterfaceState(InterfaceState::Overview);
}

void PMIInterfacePanel::AddPMIExperienceManager(PMIExperienceManager& experience) {
  if (instantiatedPreviewRows_.contains(&experience)) {
    engine::Log::Error("PMIInterfacePanel already has a preview row for pmiExp = {}", experience.Owner().Name());
    return;
  }
  OpenBesideView(*this);
  auto* row = rowTemplate_->Make(pmiPreviewRowParent_)->Get<PMIPreviewRow>();
  row->OnInstantiate(experience, *this);
  instantiatedPreviewRows_[&experience] = row;
  // Only the empty state gives way to the overview; a control page that is open stays open when
  // another model is added.
  if (currentInterfaceState_ == InterfaceState::NoPMIs) SetInterfaceState(InterfaceState::Overview);
}

void PMIInterfacePanel::RemovePMIExperienceManager(PMIExperienceManager& experience) {
  if (currentPMI_.Get() == &experience) {
    currentPMI_ = nullptr;
    // Without this the control page would keep the definition and could go on listing it.
    singlePMIControlPanel_->LoadPMIDisplay(nullptr);
    SetInterfaceState(InterfaceState::Overview);
  }
  // An unknown experience gives an empty node, which is logged. A known one can still have an
  // empty reference if its row is gone, and then there is nothing to destroy.
  const auto row = instantiatedPreviewRows_.extract(&experience);
  if (!row)
    engine::Log::Error("PMIInterfacePanel has no preview row for pmiExp = {}", experience.Owner().Name());
  else if (row.mapped())
    Owner().World().Destroy(&row.mapped()->Owner());
  // Comes last, so that it overrides the overview set above when no row is left.
  if (instantiatedPreviewRows_.empty()) SetInterfaceState(InterfaceState::NoPMIs);
}

PMIPreviewRow* PMIInterfacePanel::GetPreviewRowForPMIExp(const PMIExperienceManager& experience) const {
  const auto found = instantiatedPreviewRows_.find(&experience);
  return found == instantiatedPreviewRows_.end() ? nullptr : found->second.Get();
}

void PMIInterfacePanel::OnPMISelected(PMIExperienceManager& experience) {
  // Set before the state changes, because SetInterfaceState reads the title from it.
  currentPMI_ = &experience;
  if (!IsShowing()) SetPanelIsShowing(true);  // showing it again would move it away from the pointer
  singlePMIControlPanel_->DisplayPMI(experience, !ExperienceState::Instance().IsLayoutOpen());
  SetInterfaceState(InterfaceState::SinglePMIControl);
}

void PMIInterfacePanel::SetInterfaceState(InterfaceState state) {
  using enum InterfaceState;
  currentInterfaceState_ = state;
  pmiOverviewPanel_->SetActive(state == Overview);
  singlePMIControlPanel_->Owner().SetActive(state == SinglePMIControl);
  if (state == SinglePMIControl)
    titleText_->SetText(currentPMI_->ModelDisplayName());
  else
    titleText_->SetText(state == Overview ? "PMI" : "No PMIs");
}

}  // namespace brindlow
