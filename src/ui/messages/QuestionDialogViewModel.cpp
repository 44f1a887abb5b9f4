/*
 * Asks a question with up to three buttons and runs the callback of the one that was pressed. Show
 * replaces text, buttons and callbacks together before the dialog appears; Yes, No and Cancel all
 * go through Answer, which closes the dialog and lets each question be answered once.
 */
#include "ui/messages/QuestionDialogViewModel.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/ui/UiInput.h"
#include "engine/ui/UiText.h"
#include "shell/SceneObjectExtensions.h"

namespace brindlow {

COMPONENT(QuestionDialogViewModel, FIELD(questionText_).Required(), FIELD(yesButton_).Required(),
          FIELD(noButton_).Required(), FIELD(cancelButton_).Required(), FIELD(titleText_), FIELD(PanelShowCallback),
          METHOD(Yes), METHOD(No), METHOD(Cancel))

void QuestionDialogViewModel::Show(const std::string& question, Buttons buttons, Action yesCallback, Action noCallback,
                                   Action cancelCallback) {
  engine::UiInput::Get().CancelClick(Owner());  // a press on the question before must not answer this one
  questionText_->SetText(question);
  // The values are used as bit sets: a button is shown if its bit is among those asked for.
  const auto has = [buttons](Buttons button) { return (static_cast<int>(buttons) & static_cast<int>(button)) != 0; };
  yesButton_->SetActive(has(Buttons::Yes));
  noButton_->SetActive(has(Buttons::No));
  cancelButton_->SetActive(has(Buttons::Cancel));
  // The callbacks of a question that is still open are dropped here without being called.
  yesCallback_ = std::move(yesCallback);
  noCallback_ = std::move(noCallback);
  cancelCallback_ = std::move(cancelCallback);
  SceneObjectExtensions::EnsureActive(&Owner());
  PanelShowCallback();
}

void QuestionDialogViewModel::SetTitleText(const std::string& title) {
  if (titleText_)
    titleText_->SetText(title);
  else
    engine::Log::Error("Attempted to set title text of QDVM where titleText reference is null");
}

void QuestionDialogViewModel::Answer(Action& action) {
  // `action` refers to one of the three members cleared next, so it is moved out first. The call
  // comes last because it may show another question, whose callbacks and panel the lines before it
  // would clear and hide.
  const Action chosen = std::move(action);
  yesCallback_ = noCallback_ = cancelCallback_ = nullptr;  // an answered question can't be dismissed again
  SceneObjectExtensions::DeactivateParentHierarchy(&Owner());
  if (chosen) chosen();
}

void QuestionDialogViewModel::Yes() {
  Answer(yesCallback_);
}
void QuestionDialogViewModel::No() {
  Answer(noCallback_);
}
void QuestionDialogViewModel::Cancel() {
  Answer(cancelCallback_);
}

}  // namespace brindlow
