/*
 * Shows how far a recording has come: an icon and a hint for its type, and a bar that fills. The
 * page records nothing itself and passes a press of the stop button to the panel, so Initialise
 * must set the panel first.
 */
#include "review/comments/panel/CommentsRecordingInterface.h"

#include "engine/data/Fields.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "review/comments/CommentsViewModel.h"
#include "review/comments/panel/CommentsPanel.h"

using namespace engine;

namespace brindlow {

COMPONENT(CommentsRecordingInterface, FIELD(recordingBar_).Required(), FIELD(commentTypeIndicatorImage_).Required(),
          FIELD(recordingHintText_).Required(), METHOD(OnStopRecordingButtonPressed))

void CommentsRecordingInterface::Initialise(CommentsPanel& panel) {
  commentsPanel_ = &panel;
}

// Empties the bar at the end, or a second recording would open with the fill that the last one
// left.
void CommentsRecordingInterface::DisplayProgress(CommentType type) {
  commentTypeIndicatorImage_->SetSprite(commentsPanel_->CommentsVM()->GetIconForCommentType(type));
  recordingHintText_->SetText(fmt::format("Recording {}...", EnumText(type)));
  SetProgress(0);
}

void CommentsRecordingInterface::SetProgress(float fraction) {
  recordingBar_->SetFillAmount(fraction);
}

void CommentsRecordingInterface::OnStopRecordingButtonPressed() {
  commentsPanel_->StopRecordingRequested();
}

}  // namespace brindlow
