#pragma once

#include <memory>
#include <vector>

#include "guides/model/records/Comment.h"
#include "guides/ui/GuidesBasePanel.h"
#include "ui/lists/Pager.h"

namespace engine {
class Button;
class InputField;
class Sprite;
class Texture;
class UiText;
class UiTexture;
}  // namespace engine

namespace brindlow {

class ErrorPanelViewModel;
class GuidesCommentEntry;
class GuidesCommentsManager;
class ProgressPanelViewModel;

// Where an operator comments on a step with a text or a picture, and an author reads and deletes comments. A comment
// belongs to the step on which its text was begun or its picture taken, also if the operator goes on before saving it.
class GuidesCommentsPanel : public GuidesBasePanel {
  RECORD(GuidesCommentsPanel);

 public:
  static constexpr int COMMENTS_PER_PAGE = 6;
  static constexpr const char* TEXT_HEADERTEXT = "Text Comment";
  static constexpr const char* PICTURE_HEADERTEXT = "Picture Comment";
  static constexpr const char* VIDEO_HEADERTEXT = "Video Comment";
  static constexpr const char* PICTURE_INSTRUCTIONS = "Click the right trigger button to take a photo.";
  static constexpr const char* VIDEO_INSTRUCTIONS = "Click the right trigger button to start recording.";

  void ShowPanel() override;
  void SetPanelIsShowing(bool isShowing) override;  // hiding drops the comment that is being made

  // Commenting ----------------------------------------------------------------------------------------
  GuideCommentType CommentType() const { return commentType_; }  // that is being made
  void RecordTextCommentClicked();
  void RecordPictureCommentClicked();
  bool IsPictureButton(const engine::SceneObject* object) const;  // or a part of it
  void RecordVideoCommentClicked();  // shows only the instructions: no video comment can be recorded
  void ReviewNewPictureComment(std::shared_ptr<engine::Texture> picture, engine::Guid stepId);
  void ReviewNewVideoComment() {}
  void AcceptComment();
  void RejectComment() { ShowStartView(); }
  bool HasDraft() const;       // a text or picture that is neither accepted nor rejected yet
  engine::Task<> KeepDraft();  // accepts it

  // Reviewing -----------------------------------------------------------------------------------------
  void ReviewCommentsClicked(bool fromComment);  // coming from a comment, the page stays
  void ReviewExistingComment(engine::Guid commentId);
  void NextPage();
  void PreviousPage();  // from a comment, back to the list
  std::shared_ptr<engine::Sprite> GetIconForCommentType(engine::Guid commentId) const;

 protected:
  void OnStart() override;

 private:
  void OnModeChange() { SetPanelIsShowing(false); }
  void ShowStartView();
  void DeactivateAll();
  void BeginView(GuideCommentType type, const std::string& header);
  void SetButtonsUsable(bool areUsable);
  void OnTextChanged(const std::string& text);
  void ShowInput(bool isEditable);
  void ShowPicture(std::shared_ptr<engine::Texture> picture);
  engine::Routine SaveComment();
  engine::Routine UpdateProgressPanel(bool result);
  void PopulateReviewPanel();
  engine::Routine LoadPicture(engine::Guid commentId);

  // Set in the scene.
  engine::Ref<GuidesCommentsManager> commentsManager_;
  engine::Ref<ErrorPanelViewModel> errorPanel_;
  engine::Ref<ProgressPanelViewModel> progressPanel_;
  engine::Ref<engine::UiTexture> pictureDisplay_;
  engine::Ref<engine::SceneObject> detailsFooter_, commentSavedFooter_, reviewHeader_, photoContainer_,
      commentListContainer_, authorAndDate_, nextPageButton_, previousPageButton_;
  engine::Ref<engine::Button> acceptButton_, reviewButton_, pictureCommentButton_, textCommentButton_;
  engine::Ref<engine::InputField> commentInput_;
  engine::Ref<engine::UiText> instructionsText_, headerText_, authorText_, dateText_, pageText_;
  std::vector<engine::Ref<GuidesCommentEntry>> commentEntries_;
  std::shared_ptr<engine::Sprite> textIcon_, pictureIcon_, videoIcon_;

  GuideCommentType commentType_ = GuideCommentType::None;
  engine::Guid draftStep_;  // empty before there is a draft
  Pager pager_{COMMENTS_PER_PAGE};
  engine::RoutineHandle saving_, pictureLoad_;
};

}  // namespace brindlow
