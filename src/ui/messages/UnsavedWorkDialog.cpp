/*
 * Fills and shows the question about unsaved work, and hands back one answer for each question.
 * Ask stores the callback and activates the dialog. The buttons go through Give, which hides the
 * dialog by way of Withdraw and then calls the callback. Withdraw on its own drops the question
 * without an answer.
 */
#include "ui/messages/UnsavedWorkDialog.h"

#include "engine/data/Fields.h"
#include "engine/ui/UiText.h"
#include "shell/SceneObjectExtensions.h"

namespace brindlow {

COMPONENT(UnsavedWorkDialog, FIELD(titleText_).Required(), FIELD(failureRow_).Required(),
          FIELD(failureText_).Required(), FIELD(hintText_).Required(), FIELD(rowParent_).Required(),
          FIELD(rowTemplate_).Required(), FIELD(saveAsNewButton_).Required(), FIELD(saveButton_).Required(),
          FIELD(PanelShowCallback), METHOD(OnCancelButtonPressed), METHOD(OnDoNotSaveButtonPressed),
          METHOD(OnSaveAsNewButtonPressed), METHOD(OnSaveButtonPressed))

void UnsavedWorkDialog::Ask(const std::vector<UnsavedItem>& unsaved, const std::string& failure,
                            std::function<void(Answer)> onAnswer) {
  // One item is enough to offer a button. With an empty list both are false, so neither save
  // button is offered and the texts speak of leaving without saving.
  const bool canOverwrite = std::ranges::any_of(unsaved, &UnsavedItem::canOverwrite);
  const bool canSaveAsNew = std::ranges::any_of(unsaved, &UnsavedItem::canSaveAsNew);
  const bool canSave = canOverwrite || canSaveAsNew;
  titleText_->SetText(canSave ? "Save before you leave?" : "Leave without saving?");
  failureText_->SetText(failure);
  failureRow_->SetActive(!failure.empty());
  hintText_->SetText(canSave ? "Save this first?" : "This can't be saved, and will be lost:");
  rows_.Show(*rowTemplate_, *rowParent_, unsaved.size(),
             [&](UnsavedWorkRow& row, size_t i) { row.SetItem(unsaved[i]); });
  saveButton_->SetActive(canOverwrite);
  saveAsNewButton_->SetActive(canSaveAsNew);
  onAnswer_ = std::move(onAnswer);
  SceneObjectExtensions::EnsureActive(&Owner());
  PanelShowCallback();
}

void UnsavedWorkDialog::Withdraw() {
  onAnswer_ = nullptr;
  if (Owner().IsActive()) SceneObjectExtensions::DeactivateParentHierarchy(&Owner());
}

void UnsavedWorkDialog::Give(Answer answer) {
  // Taken out first, because Withdraw clears onAnswer_. Calling it last, from a local, lets the
  // callback ask a new question without that question being wiped.
  const auto onAnswer = std::exchange(onAnswer_, nullptr);
  Withdraw();
  if (onAnswer) onAnswer(answer);
}

}  // namespace brindlow
