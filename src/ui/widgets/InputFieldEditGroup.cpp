/*
 * Shows a text and swaps it for an input field while it is edited. Pressing the edit button
 * remembers the text, fills the field and opens the keyboard; accepting copies the field to the
 * display and raises ValueEditAccepted, while discarding restores the remembered text.
 * currentlyEditingText_ tells whether an edit is open, so that the end of typing doesn't close one
 * that a button has already closed.
 */
#include "ui/widgets/InputFieldEditGroup.h"

#include "engine/data/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/UiText.h"
#include "ui/keyboard/InputFieldSelectBehaviour.h"

using namespace engine;

namespace brindlow {

COMPONENT(InputFieldEditGroup, FIELD(displayText_).Required(), FIELD(textDisplayGroup_).Required(),
          FIELD(editTextButton_).Required(), FIELD(editTextGroup_).Required(), FIELD(editTextInputField_).Required(),
          FIELD(ValueEditAccepted), METHOD(OnEditTextButtonPressed), METHOD(OnAcceptEditButtonPressed),
          METHOD(OnDiscardEditButtonPressed), METHOD(SetCanEdit))

void InputFieldEditGroup::OnWake() {
  editTextInputField_->InputField()->EditEnded.Add(this, [this](const std::string&) { OnTypingEnded(); });
}

const std::string& InputFieldEditGroup::Text() const {
  return displayText_->Text();
}

void InputFieldEditGroup::SetText(const std::string& text) {
  // Discarding must come first, as it would write the remembered text over the new one.
  if (currentlyEditingText_) OnDiscardEditButtonPressed();
  displayText_->SetText(text);
}

void InputFieldEditGroup::SetCanEdit(bool canEdit) {
  canEdit_ = canEdit;
  editTextButton_->Owner().SetActive(canEdit);
  if (!canEdit && currentlyEditingText_) OnDiscardEditButtonPressed();
}

void InputFieldEditGroup::SetInputFieldToDisplayText() {
  editTextInputField_->InputField()->SetText(displayText_->Text());
}

void InputFieldEditGroup::OnEditTextButtonPressed() {
  textBeforeEdit_ = displayText_->Text();
  SetInputFieldToDisplayText();
  SetEditing(true);
  StartRoutine(OpenKeyboard());
}

Routine InputFieldEditGroup::OpenKeyboard() {
  co_await EndOfFrame();
  // The edit may have been closed while the routine waited, and then no keyboard should open.
  if (currentlyEditingText_) editTextInputField_->OnPointerClick({});
}

void InputFieldEditGroup::OnAcceptEditButtonPressed() {
  const std::string text = editTextInputField_->InputField()->Text();
  displayText_->SetText(text);
  SetEditing(false);
  ValueEditAccepted(text);
}

void InputFieldEditGroup::OnDiscardEditButtonPressed() {
  if (!textBeforeEdit_.empty()) displayText_->SetText(textBeforeEdit_);
  SetInputFieldToDisplayText();
  SetEditing(false);
}

// While the group is being hidden, its panel may have let go of what it edits.
void InputFieldEditGroup::OnTypingEnded() {
  if (!currentlyEditingText_ || !Owner().IsActiveInHierarchy()) return;
  // Unchanged text counts as discarded, so ValueEditAccepted isn't raised for it.
  const bool hasChanged = editTextInputField_->InputField()->Text() != displayText_->Text();
  hasChanged ? OnAcceptEditButtonPressed() : OnDiscardEditButtonPressed();
}

void InputFieldEditGroup::SetEditing(bool isEditing) {
  // Set before the keyboard and the group are hidden, so that an EditEnded raised meanwhile finds
  // no open edit.
  currentlyEditingText_ = isEditing;
  editTextInputField_->HideKeyboard();
  textDisplayGroup_->SetActive(!isEditing);
  editTextGroup_->SetActive(isEditing);
}

}  // namespace brindlow
