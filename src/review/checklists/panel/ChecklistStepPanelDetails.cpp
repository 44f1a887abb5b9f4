/*
 * Fills the tab with a step's summary and description, in a form for reading and one for editing.
 * The right to author decides which of the two is visible; edits go back to the step through the
 * handlers in the header.
 */
#include "review/checklists/panel/ChecklistStepPanelDetails.h"

#include "engine/data/Fields.h"
#include "review/checklists/ChecklistsManager.h"
#include "ui/widgets/InputFieldEditGroup.h"

using namespace engine;

namespace brindlow {

COMPONENT(ChecklistStepPanelDetails, BASE(ChecklistStepPanelPage), FIELD(stepReviewGroup_).Required(),
          FIELD(stepEditGroup_).Required(), FIELD(summaryText_).Required(), FIELD(descriptionText_).Required(),
          FIELD(stepSummaryEditGroup_).Required(), FIELD(stepDescriptionInputField_).Required(),
          METHOD(OnStepSummaryChangeApplied), METHOD(OnStepDescriptionInputFieldEndEdit))

void ChecklistStepPanelDetails::UpdateInterfaceForStep() {
  // Asked again at each refresh, so a change of rights shows at the next one. Both forms are
  // filled whichever is visible, so neither holds the text of an earlier step.
  const bool canAuthor = ChecklistsManager::Instance->CanAuthor();
  stepEditGroup_->SetActive(canAuthor);
  stepReviewGroup_->SetActive(!canAuthor);
  summaryText_->SetText(currentStep_->Summary);
  descriptionText_->SetText(currentStep_->Description);
  // Setting the text ends an edit.
  if (stepSummaryEditGroup_->Text() != currentStep_->Summary) stepSummaryEditGroup_->SetText(currentStep_->Summary);
  ShowUnlessEdited(*stepDescriptionInputField_, currentStep_->Description);
}

}  // namespace brindlow
