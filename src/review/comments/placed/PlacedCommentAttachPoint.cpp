#include "review/comments/placed/PlacedCommentAttachPoint.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "review/comments/placed/BasePlacedComment.h"

using namespace engine;

namespace brindlow {

COMPONENT(PlacedCommentAttachPoint)

void PlacedCommentAttachPoint::OnWake() {
  attachedComment_ = Owner().GetInParents<BasePlacedComment>();
}

void PlacedCommentAttachPoint::OnDestroy() {
  if (attachedComment_) Owner().World().Destroy(&attachedComment_->Owner());
}

}  // namespace brindlow
