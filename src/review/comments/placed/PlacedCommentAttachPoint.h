#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

class BasePlacedComment;

// Sits on a label's attachment point, which is a child of the part, and destroys the label together with the part.
// A note that is typed, but not sent, hangs on alone.
class PlacedCommentAttachPoint : public engine::Component {
  RECORD(PlacedCommentAttachPoint);

 protected:
  void OnWake() override;
  void OnDestroy() override;

 private:
  engine::Ref<BasePlacedComment> attachedComment_;  // its parent when it wakes, before it moves to the part
};

}  // namespace brindlow
