#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

class BasePlacedComment;

// On the point of a label that lives below a part: the label goes when the part does.
class PlacedCommentAttachPoint : public engine::Component {
  RECORD(PlacedCommentAttachPoint);

 protected:
  void OnWake() override;
  void OnDestroy() override;

 private:
  engine::Ref<BasePlacedComment> attachedComment_;  // the one that it is made below
};

}  // namespace brindlow
