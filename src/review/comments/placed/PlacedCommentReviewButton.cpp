/*
 * Gives the button its action on waking: a selected comment is passed to the comments panel, or
 * ignored if there is no panel.
 */
#include "review/comments/placed/PlacedCommentReviewButton.h"

#include "engine/data/Fields.h"
#include "review/comments/panel/CommentsPanel.h"

using namespace engine;

namespace brindlow {

COMPONENT(PlacedCommentReviewButton, BASE(CommentReviewButton))

void PlacedCommentReviewButton::OnWake() {
  onSelected_ = [](const SessionComment& comment) {
    if (CommentsPanel::Instance) CommentsPanel::Instance->ListingPanelCommentSelected(comment);
  };
}

}  // namespace brindlow
