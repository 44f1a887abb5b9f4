/*
 * Declares a row that stands for one step in a list. It copies the summary and status into its
 * widgets when SetStep is called, so a later change to the step shows after another call.
 */
#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "review/checklists/Checklist.h"

namespace brindlow {

// A step in the overview: its summary and status.
class ChecklistStepPreviewRow : public engine::Component {
  RECORD(ChecklistStepPreviewRow);

 public:
  void SetStep(Checklist::Step step);
  void SetButtonInteractableState(bool isOn) { button_->SetInteractable(isOn); }
  void ChecklistStepRowSelected();

 private:
  engine::Ref<engine::Button> button_;
  engine::Ref<engine::UiText> summaryText_;
  engine::Ref<engine::UiImage> statusColorImage_, statusIconImage_;
  Checklist::Step checklistStep_;
};

}  // namespace brindlow
