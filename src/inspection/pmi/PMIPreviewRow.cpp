/*
 * Connects one row of the overview to the view model of its experience. Both callbacks set in
 * OnInstantiate end in PMIDefinitionChanged, which stores the definition, links the quick toggle
 * to it and shows the toggle and the open icon only while there is one.
 */
#include "inspection/pmi/PMIPreviewRow.h"

#include "engine/data/Fields.h"
#include "engine/ui/UiText.h"
#include "inspection/pmi/PMIExperienceManager.h"
#include "inspection/pmi/PMIInterfacePanel.h"
#include "inspection/pmi/PMIViewModel.h"
#include "inspection/pmi/PMIVisibilityMark.h"
#include "ui/messages/ErrorPanelViewModel.h"
#include "ui/messages/ProgressPanelViewModel.h"

namespace brindlow {

COMPONENT(PMIPreviewRow, FIELD(pmiNameText_).Required(), FIELD(quickToggle_).Required(), FIELD(openIcon_).Required(),
          FIELD(blockingProgressPanel_).Required(), FIELD(blockingErrorPanel_).Required(), METHOD(OnRowButtonPressed),
          METHOD(OnQuickPMITogglePressed))

void PMIPreviewRow::OnInstantiate(PMIExperienceManager& experience, PMIInterfacePanel& panel) {
  linkedPMIExperience_ = &experience;
  pmiInterfacePanel_ = &panel;
  PMIViewModel& view = experience.PMIVM();
  // This event carries no argument, so the current definition is read when it fires.
  view.PMIViewModelLoaded.Set(this, [this, &view] { PMIDefinitionChanged(view.CurrentPMIDefinition()); });
  view.CurrentPMIDefinitionChanged.Set(this, std::bind_front(&PMIPreviewRow::PMIDefinitionChanged, this));
  PMIDefinitionChanged(nullptr);
}

// The name is empty until the experience has its CAD file, so LoadPMIExperiences calls this after
// storing it.
void PMIPreviewRow::UpdateTextElements() {
  pmiNameText_->SetText(linkedPMIExperience_->ModelDisplayName());
}

void PMIPreviewRow::PMIDefinitionChanged(std::shared_ptr<PMIDefinition> definition) {
  currentPMIDefinition_ = definition;
  quickToggle_->Follow(definition);
  quickToggle_->Owner().SetActive(definition != nullptr);
  openIcon_->SetActive(definition != nullptr);
}

void PMIPreviewRow::OnRowButtonPressed() {
  if (currentPMIDefinition_ && linkedPMIExperience_) pmiInterfacePanel_->OnPMISelected(*linkedPMIExperience_);
}

void PMIPreviewRow::OnQuickPMITogglePressed() {
  // A loaded definition isn't enough here: the toggle also waits until building has ended, while
  // the row itself can be opened earlier.
  if (currentPMIDefinition_ && currentPMIDefinition_->DefinitionProcessed) quickToggle_->ToggleElement();
}

}  // namespace brindlow
