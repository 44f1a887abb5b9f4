#pragma once

#include "engine/ui/UiText.h"
#include "review/checklists/panel/ChecklistStepPanelPage.h"

namespace brindlow {

class InputFieldEditGroup;

// The tab with a step's summary and description, which the presenter writes in a new ad-hoc checklist.
class ChecklistStepPanelDetails : public ChecklistStepPanelPage {
  RECORD(ChecklistStepPanelDetails);

 public:
  void UpdateInterfaceForStep() override;
  void OnStepSummaryChangeApplied(const std::string& text) { currentStep_->SetSummary(text); }
  void OnStepDescriptionInputFieldEndEdit(const std::string& text) { currentStep_->SetDescription(text); }

 private:
  engine::Ref<engine::SceneObject> stepReviewGroup_, stepEditGroup_;
  engine::Ref<engine::UiText> summaryText_, descriptionText_;
  engine::Ref<InputFieldEditGroup> stepSummaryEditGroup_;
  engine::Ref<engine::InputField> stepDescriptionInputField_;
};

}  // namespace brindlow
