/*
 * Ties a label to its part: it finds the label among its parents on waking and destroys it when it
 * is itself destroyed.
 */
#include "review/comments/placed/PlacedCommentAttachPoint.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "review/comments/CommentsManager.h"
#include "review/comments/placed/StickyNoteComment.h"

using namespace engine;

namespace brindlow {

COMPONENT(PlacedCommentAttachPoint)

void PlacedCommentAttachPoint::OnWake() {
  attachedComment_ = Owner().GetInParents<BasePlacedComment>();
}

void PlacedCommentAttachPoint::OnDestroy() {
  if (!attachedComment_) return;
  const auto* note = dynamic_cast<StickyNoteComment*>(attachedComment_.Get());
  // This comes before the destruction below, because both the note and its typed text are read
  // from the label.
  if (note && note->HasUnsentText() && CommentsManager::Instance)
    CommentsManager::Instance->RestoreNote(*note, note->TypedText(), Owner().Position());
  Owner().World().Destroy(&attachedComment_->Owner());
}

}  // namespace brindlow
