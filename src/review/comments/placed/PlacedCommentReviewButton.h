#pragma once

#include "review/comments/panel/CommentReviewButton.h"

namespace brindlow {

// The head of an attached comment's label.
class PlacedCommentReviewButton : public CommentReviewButton {
  RECORD(PlacedCommentReviewButton);

 public:
  const SessionComment* Comment() const { return comment_ ? &*comment_ : nullptr; }

 protected:
  void OnWake() override;
};

}  // namespace brindlow
