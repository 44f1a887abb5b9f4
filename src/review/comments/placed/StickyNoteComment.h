#pragma once

#include "review/comments/placed/BasePlacedComment.h"

namespace engine {
class InputField;
class UiText;
}  // namespace engine

namespace brindlow {

// A text that is typed on its label and shown there: first typing, then uploading, then uploaded.
class StickyNoteComment : public BasePlacedComment {
  RECORD(StickyNoteComment);

 public:
  void Initialise() override;
  void SetLinkedComment(const SessionComment& comment, const std::string& instanceName) override;
  void UpdateCommentText(const std::string& text) override;
  void UpdateCommentDetails(const SessionComment& comment) override;
  bool IsKindShown() const override;

  const std::string& Text() const { return commentText_; }
  const std::string& TypedText() const;
  void SetTypedText(const std::string& text);
  bool HasUnsentText() const;
  bool IsUploading() const { return isCurrentlyUploading_; }
  bool IsUploadedComment() const { return LinkedComment(); }
  void SetCommentText(const std::string& text, bool isUploaded);
  void SetHasBeenUploadedState(bool isUploaded);
  void BeginTyping() { StartRoutine(SelectInputField()); }
  void ReturnToTyping() { SetCommentText("", false); }  // the field still holds what was typed
  void UpdateInterface();
  void TakeTypedText();  // shows it as the note's text, about to be uploaded

  void OnAcceptButtonPressed();
  void OnRejectButtonpressed();
  void OnCommentInputFieldValueChanged() { UpdateInterface(); }
  void OnCommentInputFieldEndEdit() { UpdateInterface(); }

 private:
  void OnPopUpActivated();
  engine::Routine SelectInputField();

  engine::Ref<engine::SceneObject> inputFieldContainer_, uploadedTextContainer_;
  engine::Ref<engine::InputField> inputField_;
  engine::Ref<engine::UiText> uploadedText_, authorNameText_;
  std::string commentText_;
  bool hasBeenUploaded_ = false;
  bool isCurrentlyUploading_ = false;
};

}  // namespace brindlow
