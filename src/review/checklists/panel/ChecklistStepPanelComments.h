/*
 * Declares the comments tab, which joins three things: a text comment typed by the host,
 * ready-made responses that replace it, and a recorded session comment. The three recording
 * handlers share RecordComment, and both recording and viewing reach the comments panel through
 * OpenCommentsPanel.
 */
#pragma once

#include "engine/core/Routine.h"
#include "engine/ui/Button.h"
#include "review/checklists/panel/ChecklistStepPanelPage.h"
#include "review/checklists/panel/StepPredefinedCommentResponseButton.h"
#include "ui/lists/RowList.h"

namespace brindlow {

class CommentsPanel;
class CommentsViewModel;

// The tab with a step's text comment and its attached session comment, which is recorded and viewed in the comments
// panel.
class ChecklistStepPanelComments : public ChecklistStepPanelPage {
  RECORD(ChecklistStepPanelComments);

 public:
  void UpdateInterfaceForStep() override;
  void ResetInterface() { SetShowingPredefinedResponsesState(false); }
  // Taken by value, so the text stays intact even if storing it leads to the button that it came
  // from being filled anew.
  void PredefinedResponseSelected(std::string response) { currentStep_->SetComment(response); }

  void OnPredefinedResponsesButtonPressed() { SetShowingPredefinedResponsesState(!showingPredefinedResponses_); }
  void OnChecklistCommentInputFieldEndEdit(const std::string& text);
  void CommentsScreenshot();
  void CommentsVideo();
  void CommentsAudio();
  void OnViewAttachedSessionCommentButtonPressed();

 private:
  void SetShowingPredefinedResponsesState(bool isShowing);
  // The argument is the view model's method that starts the wanted kind, such as PictureComment;
  // the steps around it are the same for each.
  void RecordComment(void (CommentsViewModel::*begin)());
  static CommentsPanel* OpenCommentsPanel();
  engine::Routine ViewComment(std::string id);

  engine::Ref<engine::SceneObject> hostInterfaceElements_, textCommentInputGroup_, predefinedCommentResponsesGroup_;
  engine::Ref<engine::InputField> commentInputField_;
  engine::Ref<engine::Button> viewCommentButton_;
  engine::Ref<engine::UiText> viewCommentButtonText_;
  engine::Ref<engine::SceneObject> predefinedResponsesToggle_, predefinedResponsesToggleOnGraphic_,
      predefinedResponseButtonParent_;
  std::shared_ptr<engine::Template> responseTemplate_;
  std::vector<std::string> exampleResponses_;

  bool showingPredefinedResponses_ = false;
  RowList<StepPredefinedCommentResponseButton> instantiatedPredefinedResponseButtons_;
  // Kept so that a new request can stop the one before.
  engine::RoutineHandle viewing_;
};

}  // namespace brindlow
