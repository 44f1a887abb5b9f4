/*
 * Shows one ready-made response and passes it to the comments page when pressed. The label is the
 * store for the text: what is shown is what becomes the step's comment. SetLinkedResponse must run
 * first, as it sets the page.
 */
#include "review/checklists/panel/StepPredefinedCommentResponseButton.h"

#include "engine/data/Fields.h"
#include "review/checklists/panel/ChecklistStepPanelComments.h"

using namespace engine;

namespace brindlow {

COMPONENT(StepPredefinedCommentResponseButton, FIELD(labelText_).Required(), FIELD(selectedGraphic_).Required(),
          METHOD(OnPredefinedResponseButtonPressed))

void StepPredefinedCommentResponseButton::SetLinkedResponse(const std::string& response,
                                                            ChecklistStepPanelComments& page,
                                                            const std::string& comment) {
  stepComments_ = &page;
  labelText_->SetText(response);
  // Marked on an exact match, so a comment that differs by one character leaves it unmarked.
  selectedGraphic_->SetActive(response == comment);
}

void StepPredefinedCommentResponseButton::OnPredefinedResponseButtonPressed() {
  stepComments_->PredefinedResponseSelected(labelText_->Text());
}

}  // namespace brindlow
