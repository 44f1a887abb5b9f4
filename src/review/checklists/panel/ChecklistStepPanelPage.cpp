#include "review/checklists/panel/ChecklistStepPanelPage.h"

#include "engine/data/Fields.h"

using namespace engine;

namespace brindlow {

FIELDS(ChecklistStepPanelPage, FIELD(tabGraphic_).Required())

void ChecklistStepPanelPage::SetStep(Checklist::Step step) {
  // Ending an edit stores its text, which belongs to the step that is being left.
  for (InputField* field : Owner().GetAllBelow<InputField>())
    if (field->IsEditing()) field->EndEdit();
  currentStep_ = std::move(step);
  UpdateInterfaceForStep();
}

void ChecklistStepPanelPage::SetActive(bool isActive) {
  Owner().SetActive(isActive);
  tabGraphic_->SetActive(isActive);
}

void ChecklistStepPanelPage::ShowUnlessEdited(InputField& field, const std::string& text) {
  if (!field.IsEditing()) field.SetTextQuietly(text);
}

}  // namespace brindlow
