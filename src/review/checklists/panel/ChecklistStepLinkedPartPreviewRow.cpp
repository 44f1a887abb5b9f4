/*
 * Shows the name of a part linked to a step and removes the link when the button is pressed.
 * SetPart supplies both the step and the component that the button acts on.
 */
#include "review/checklists/panel/ChecklistStepLinkedPartPreviewRow.h"

#include "engine/data/Fields.h"
#include "layoutmodel/components/ComponentInstance.h"

using namespace engine;

namespace brindlow {

COMPONENT(ChecklistStepLinkedPartPreviewRow, FIELD(unlinkPartButton_).Required(), FIELD(nameText_).Required(),
          METHOD(OnUnlinkPartButtonPressed))

void ChecklistStepLinkedPartPreviewRow::SetPart(Checklist::Step step, ComponentInstance& component) {
  checklistStep_ = std::move(step);
  componentInstance_ = &component;
  nameText_->SetText(component.Owner().Name());
}

void ChecklistStepLinkedPartPreviewRow::OnUnlinkPartButtonPressed() {
  // If the component is no longer there, it can't be passed on as the link to remove, so the step
  // is asked to drop its null parts instead.
  componentInstance_ ? checklistStep_->RemoveLinkedPart(*componentInstance_) : checklistStep_->RemoveNullParts();
}

}  // namespace brindlow
