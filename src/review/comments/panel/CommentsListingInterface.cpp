/*
 * Shows a list of comments in pages on a fixed set of entry buttons. SetComments stores the list
 * and the pager's count, and UpdateCommentButtons then fills the buttons from the current page.
 * The paging buttons only move the pager and fill again, while a selection or a refresh goes to
 * the panel. Initialise must come first, because it collects the buttons, sets the page size and
 * gives the panel that IsListed asks.
 */
#include "review/comments/panel/CommentsListingInterface.h"

#include "engine/data/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/UiText.h"
#include "review/comments/CommentsViewModel.h"
#include "review/comments/panel/CommentReviewButton.h"
#include "review/comments/panel/CommentsPanel.h"
#include "ui/lists/RowFilling.h"

using namespace engine;

namespace brindlow {

COMPONENT(CommentsListingInterface, FIELD(headerText_).Required(), FIELD(pageText_).Required(),
          FIELD(commentReviewButtonsParent_).Required(), FIELD(noCommentsIndicator_).Required(),
          FIELD(notListedIndicator_).Required(), FIELD(pageBackButton_).Required(), FIELD(pageNextButton_).Required(),
          METHOD(OnPageBackButtonPressed), METHOD(OnPageNextButtonPressed), METHOD(OnRefreshButtonPressed))

void CommentsListingInterface::Initialise(CommentsPanel& panel) {
  // A second call only replaces the panel pointer. Collecting again would enter each button twice
  // and double the page size.
  if (std::exchange(commentsPanel_, &panel)) return;
  for (auto* button : commentReviewButtonsParent_->GetAllBelow<CommentReviewButton>(Reach::InactiveToo)) {
    button->Initialise(panel.CommentsVM(), [this](const SessionComment& comment) { CommentSelected(comment); });
    commentReviewButtons_.emplace_back(button);
  }
  // The number of entry buttons in the scene is the page size, so adding a button there lengthens
  // the page.
  pager_.SetPageSize(static_cast<int>(commentReviewButtons_.size()));
}

void CommentsListingInterface::SetPageActive(bool isActive) {
  Owner().SetActive(isActive);
  if (isActive) UpdateCommentButtons();
}

void CommentsListingInterface::SetComments(std::vector<SessionComment> comments, const std::string& title) {
  comments_ = std::move(comments);
  pager_.SetCount(static_cast<int>(comments_.size()));
  // A refresh under the same title keeps the user's page; another title starts at the first.
  if (std::exchange(title_, title) != title) pager_.SetPage(0);
  const std::string name = CommentsManager::PartNameOf(title);
  // The number appears only once a list has arrived: "Valve (3)", but plain "Valve" before, as 0
  // would claim that there are none.
  headerText_->SetText(IsListed() ? fmt::format("{} ({})", name, comments_.size()) : name);
  UpdateCommentButtons();
}

void CommentsListingInterface::UpdateCommentButtons() {
  const auto shown = pager_.PageOf(comments_);
  // Goes through all buttons, not just the comments. With five buttons and three comments on the
  // last page, two are hidden and don't keep the previous page's entries.
  for (size_t i = 0; i < commentReviewButtons_.size(); ++i) {
    CommentReviewButton& button = *commentReviewButtons_[i];
    const RowFilling filling(button.Owner());
    if (i < shown.size())
      button.Show(shown[i], CommentsManager::PartNameOf(CommentsManager::PartPathOf(shown[i])));
    else
      button.Hide();
  }
  pageBackButton_->SetInteractable(pager_.HasPrevious());
  pageNextButton_->SetInteractable(pager_.HasNext());
  pageText_->SetText(pager_.Text());
  // An empty list that has arrived and a list that hasn't are told apart, so the two indicators
  // never show together.
  noCommentsIndicator_->SetActive(comments_.empty() && IsListed());
  notListedIndicator_->SetActive(!IsListed());
}

// False until the platform has given a list for this model.
bool CommentsListingInterface::IsListed() const {
  return commentsPanel_->CommentsVM()->Manager().ListedAt().has_value();
}

void CommentsListingInterface::CommentSelected(const SessionComment& comment) {
  commentsPanel_->RequestComment(comment);
}

void CommentsListingInterface::OnPageBackButtonPressed() {
  pager_.Previous();
  UpdateCommentButtons();
}

void CommentsListingInterface::OnPageNextButtonPressed() {
  pager_.Next();
  UpdateCommentButtons();
}

void CommentsListingInterface::OnRefreshButtonPressed() {
  commentsPanel_->RefreshCommentsListing(true);
}

}  // namespace brindlow
