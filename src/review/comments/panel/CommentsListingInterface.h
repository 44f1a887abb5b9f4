#pragma once

#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "ui/lists/Pager.h"
#include "web/records/PlatformRecords.h"

namespace engine {
class Button;
class UiText;
}  // namespace engine

namespace brindlow {

class CommentReviewButton;
class CommentsPanel;

// The page that lists comments, as many at a time as it has entry buttons.
class CommentsListingInterface : public engine::Component {
  RECORD(CommentsListingInterface);

 public:
  void Initialise(CommentsPanel& panel);
  void SetPageActive(bool isActive);
  void SetComments(std::vector<SessionComment> comments, const std::string& title);  // another title: the first page
  void UpdateCommentButtons();
  void CommentSelected(const SessionComment& comment);

  void OnPageBackButtonPressed();
  void OnPageNextButtonPressed();
  void OnRefreshButtonPressed();

 private:
  bool IsListed() const;

  engine::Ref<engine::UiText> headerText_, pageText_;
  engine::Ref<engine::SceneObject> commentReviewButtonsParent_, noCommentsIndicator_, notListedIndicator_;
  engine::Ref<engine::Button> pageBackButton_, pageNextButton_;

  std::vector<SessionComment> comments_;
  std::string title_;
  std::vector<engine::Ref<CommentReviewButton>> commentReviewButtons_;
  engine::Ref<CommentsPanel> commentsPanel_;
  Pager pager_;
};

}  // namespace brindlow
