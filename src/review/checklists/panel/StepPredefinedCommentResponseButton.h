/*
 * Declares a button that offers one response text. It belongs to a comments page, which it is told
 * of together with its text and which does the storing.
 */
#pragma once

#include "engine/ui/UiText.h"

namespace brindlow {

class ChecklistStepPanelComments;

// A ready-made text comment for a step.
class StepPredefinedCommentResponseButton : public engine::Component {
  RECORD(StepPredefinedCommentResponseButton);

 public:
  void SetLinkedResponse(const std::string& response, ChecklistStepPanelComments& page, const std::string& comment);
  void OnPredefinedResponseButtonPressed();

 private:
  engine::Ref<engine::UiText> labelText_;
  engine::Ref<engine::SceneObject> selectedGraphic_;
  engine::Ref<ChecklistStepPanelComments> stepComments_;
};

}  // namespace brindlow
