/*
 * Declares the row that ties one component to one step, so that the link can be undone from the
 * list. SetPart has to come before a press on the button.
 */
#pragma once

#include "engine/ui/UiText.h"
#include "review/checklists/Checklist.h"

namespace brindlow {

// A component that is linked to a step.
class ChecklistStepLinkedPartPreviewRow : public engine::Component {
  RECORD(ChecklistStepLinkedPartPreviewRow);

 public:
  void SetPart(Checklist::Step step, ComponentInstance& component);
  // Despite the name, this shows or hides the button's object.
  void SetButtonInteractableState(bool isOn) { unlinkPartButton_->SetActive(isOn); }
  void OnUnlinkPartButtonPressed();

 private:
  engine::Ref<engine::SceneObject> unlinkPartButton_;
  engine::Ref<engine::UiText> nameText_;
  // Null until SetPart; the button handler uses it without a check.
  Checklist::Step checklistStep_;
  engine::Ref<ComponentInstance> componentInstance_;
};

}  // namespace brindlow
