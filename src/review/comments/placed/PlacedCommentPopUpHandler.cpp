/*
 * Opens and closes a comment's label with a delay as the pointer enters and leaves. Both delays
 * share one routine handle, and each enter or exit that is acted on stops the pending one before
 * it starts its own.
 */
#include "review/comments/placed/PlacedCommentPopUpHandler.h"

#include "engine/core/Clock.h"
#include "engine/data/Fields.h"
#include "review/comments/placed/BasePlacedComment.h"

using namespace engine;

namespace brindlow {

COMPONENT(PlacedCommentPopUpHandler)

void PlacedCommentPopUpHandler::OnWake() {
  placedComment_ = Owner().GetInParents<BasePlacedComment>();
}

void PlacedCommentPopUpHandler::OnGazeEnter(IGazeRay*) {
  if (isHovered_ || !IsActiveAndEnabled()) return;
  isHovered_ = true;
  countdown_.Stop();
  if (!popUpActive_) countdown_ = StartRoutine(Open());
}

void PlacedCommentPopUpHandler::OnGazeExit(IGazeRay*) {
  isHovered_ = false;
  // Leaving within the 0.2 seconds cancels the opening, so a pointer that only passes by shows
  // nothing.
  countdown_.Stop();
  if (popUpActive_) countdown_ = StartRoutine(Close());
}

Routine PlacedCommentPopUpHandler::Open() {
  co_await Seconds(TOTAL_POP_UP_TIME);
  popUpActive_ = true;
  placedComment_->DisplayCanvas(true);
}

Routine PlacedCommentPopUpHandler::Close() {
  for (float remaining = POP_UP_REMAIN_OPEN_TIME; remaining > 0;) {
    co_await NextFrame();
    // Being on the label refills the time: with 0.1 seconds left, it goes back to 0.5.
    const bool isOnLabel = placedComment_->DraggableAnnotationHandler()->IsHoveredOver();
    remaining = isOnLabel ? POP_UP_REMAIN_OPEN_TIME : remaining - Clock::Step();
  }
  popUpActive_ = false;
  placedComment_->DisplayCanvas(false);
}

}  // namespace brindlow
