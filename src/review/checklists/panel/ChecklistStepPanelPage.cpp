#include "review/checklists/panel/ChecklistStepPanelPage.h"

#include "engine/data/Fields.h"

using namespace engine;

namespace brindlow {

FIELDS(ChecklistStepPanelPage, FIELD(tabGraphic_).Required())

void ChecklistStepPanelPage::SetStep(Checklist::Step step) {
  // Ending an edit stores its text, which belongs to the step that is being left. A keyboard in the scene may still
  // write into a field that is no longer selected.
  for (InputField* field : Owner().GetAllBelow<InputField>()) {
    field->Leaving();
    if (field->IsEditing()) field->EndEdit();
  }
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
