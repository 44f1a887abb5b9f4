/*
 * Keeps the answer to a yes, no or cancel prompt: Show clears it, and a button stores its choice
 * before the prompt is hidden.
 */
#include "layout/editing/panels/SaveLayoutViewModel.h"

#include "engine/data/Fields.h"
#include "shell/SceneObjectExtensions.h"
#include "ui/feedback/ButtonBehaviour.h"

namespace brindlow {

COMPONENT(SaveLayoutViewModel, FIELD(yesButton_).Required(), METHOD(Yes), METHOD(No), METHOD(Cancel))

void SaveLayoutViewModel::Show(bool hasYes) {
  // Otherwise a waiting caller would read the answer from the last showing.
  choiceResult_ = ChoiceType::None;
  SceneObjectExtensions::EnsureActive(&Owner());
  yesButton_->SetInteractable(hasYes);
}

void SaveLayoutViewModel::Choose(ChoiceType choice) {
  choiceResult_ = choice;
  SceneObjectExtensions::DeactivateParentHierarchy(&Owner());
}

}  // namespace brindlow
