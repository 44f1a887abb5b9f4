/*
 * Runs a sticky note through its states, which two flags hold: neither set means typing, then
 * uploading, then uploaded. Accepting moves the typed text into the note and hands the note to the
 * comments view model; SetHasBeenUploadedState ends the upload either way. Each change of state
 * calls UpdateInterface, which derives the visible controls from the flags.
 */
#include "review/comments/placed/StickyNoteComment.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/ui/InputField.h"
#include "engine/ui/UiText.h"
#include "review/comments/CommentsViewModel.h"
#include "ui/feedback/ButtonBehaviour.h"

using namespace engine;

namespace brindlow {

COMPONENT(StickyNoteComment, BASE(BasePlacedComment), FIELD(inputFieldContainer_).Required(),
          FIELD(inputField_).Required(), FIELD(uploadedTextContainer_).Required(), FIELD(uploadedText_).Required(),
          FIELD(authorNameText_).Required(), METHOD(OnAcceptButtonPressed), METHOD(OnRejectButtonpressed),
          METHOD(OnCommentInputFieldValueChanged), METHOD(OnCommentInputFieldEndEdit))

void StickyNoteComment::Initialise() {
  // A second call must not subscribe to PopUpActivated again.
  if (HasInitialised()) return;
  BasePlacedComment::Initialise();
  draggableAnnotationHandler_->PopUpActivated.Add(this, &StickyNoteComment::OnPopUpActivated);
  UpdateInterface();
}

bool StickyNoteComment::IsKindShown() const {
  return CommentsManager::ShowStickyNoteCommentsSetting();
}

void StickyNoteComment::UpdateInterface() {
  const bool isTyping = !hasBeenUploaded_ && !isCurrentlyUploading_;
  acceptAndRejectButtonContainer_->SetActive(isTyping);
  // Only an empty field blocks accepting; a single space counts as text. The field's change and
  // end-edit handlers come through here too, which keeps the button in step with the typing.
  acceptButton_->SetInteractable(!inputField_->Text().empty());
  inputFieldContainer_->SetActive(isTyping);
  uploadedTextContainer_->SetActive(!isTyping);
}

// In the next frame, because the press that places the note clears the selection, and so would end the edit.
Routine StickyNoteComment::SelectInputField() {
  co_await NextFrame();
  inputField_->BeginEdit();
}

void StickyNoteComment::SetLinkedComment(const SessionComment& comment, const std::string& instanceName) {
  BasePlacedComment::SetLinkedComment(comment, instanceName);
  authorNameText_->SetText(comment.Author);
}

void StickyNoteComment::SetCommentText(const std::string& text, bool isUploaded) {
  UpdateCommentText(text);
  SetHasBeenUploadedState(isUploaded);
}

void StickyNoteComment::SetHasBeenUploadedState(bool isUploaded) {
  hasBeenUploaded_ = isUploaded;
  // Cleared for both outcomes: with false, neither flag remains and the note is back in typing.
  isCurrentlyUploading_ = false;
  UpdateInterface();
}

void StickyNoteComment::UpdateCommentText(const std::string& text) {
  commentText_ = text;
  uploadedText_->SetText(text);
}

void StickyNoteComment::UpdateCommentDetails(const SessionComment& comment) {
  BasePlacedComment::UpdateCommentDetails(comment);
  UpdateCommentText(comment.Text);
}

const std::string& StickyNoteComment::TypedText() const {
  return inputField_->Text();
}

void StickyNoteComment::SetTypedText(const std::string& text) {
  inputField_->SetText(text);
}

bool StickyNoteComment::HasUnsentText() const {
  // The flags are needed because the field keeps its text after it has been taken. Without them, a
  // sent note would still count as unsent and be restored when its part is destroyed.
  return !hasBeenUploaded_ && !isCurrentlyUploading_ && !TypedText().empty();
}

void StickyNoteComment::TakeTypedText() {
  isCurrentlyUploading_ = true;
  UpdateCommentText(TypedText());
  UpdateInterface();
}

void StickyNoteComment::OnAcceptButtonPressed() {
  // The button also confirms a move of the label, in whatever state the note is. A note that is
  // already sent stops after that, so it isn't uploaded twice.
  OnAcceptDraggableRepositionButtonPressed();
  if (hasBeenUploaded_ || isCurrentlyUploading_) return UpdateCommentDisplayOffset();
  TakeTypedText();
  baseCommentsManager_->CommentsViewModel()->AcceptStickyNoteComment(*this);
}

void StickyNoteComment::OnRejectButtonpressed() {
  // For a sent note, rejecting only concerns the move. A note still being typed is discarded as a
  // whole.
  if (hasBeenUploaded_ || isCurrentlyUploading_)
    OnRejectDraggableRepositionButtonPressed();
  else
    Owner().World().Destroy(&Owner());
}

void StickyNoteComment::OnPopUpActivated() {
  if (IsUploadedComment() && MayDelete()) draggableAnnotationHandler_->SetPopupVisibility(true);
}

}  // namespace brindlow
