/*
 * Fills a row of the comments list from the guide's data and lets an author delete the comment.
 * Initialise has to come before Show, which asks the panel for the icon. Show stores the id that
 * DeleteComment uses later, so a row can be shown again for another comment.
 */
#include "guides/ui/comments/GuidesCommentEntry.h"

#include "engine/data/Fields.h"
#include "engine/data/Text.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesManager.h"
#include "guides/model/StepTracker.h"
#include "guides/ui/comments/GuidesCommentsManager.h"
#include "guides/ui/comments/GuidesCommentsPanel.h"

namespace brindlow {

COMPONENT(GuidesCommentEntry, FIELD(typeImage_).Required(), FIELD(stepText_).Required(), FIELD(authorText_).Required(),
          FIELD(dateText_).Required(), FIELD(deleteButton_).Required(), FIELD(deletePrompt_).Required(), METHOD(Select),
          METHOD(ShowDeletePrompt), METHOD(DeleteComment))

void GuidesCommentEntry::Initialise(GuidesCommentsPanel& commentsPanel, std::function<void(engine::Guid)> onSelected) {
  // Only a pointer is kept, so the panel has to outlive this row.
  commentsPanel_ = &commentsPanel;
  onSelected_ = std::move(onSelected);
}

void GuidesCommentEntry::Show(engine::Guid commentId) {
  const GuideDataManager& guide = GuidesManager::Instance->DataManager();
  commentId_ = commentId;
  stepText_->SetText(StepTracker::Instance->GetTaskAndStepStringFromStepId(guide.GetCommentStepId(commentId)));
  authorText_->SetText(guide.GetCommentAuthor(commentId));
  dateText_->SetText(engine::DateText(guide.GetCommentDate(commentId), kDatePattern));
  typeImage_->SetSprite(commentsPanel_->GetIconForCommentType(commentId));
  // Closes a prompt left open for the comment shown before, and sets the delete button for the
  // current mode.
  ShowDeletePrompt(false);
  Owner().SetActive(true);
}

void GuidesCommentEntry::ShowDeletePrompt(bool isShown) {
  deletePrompt_->SetActive(isShown);
  // Button and prompt are never shown together; outside author mode the button stays hidden even
  // when the prompt closes.
  deleteButton_->SetActive(!isShown && GuidesManager::Instance->IsAuthorMode());
}

void GuidesCommentEntry::DeleteComment() {
  GuidesCommentsManager::Instance->DeleteComment(commentId_);
  commentsPanel_->ReviewCommentsClicked(false);
}

}  // namespace brindlow
