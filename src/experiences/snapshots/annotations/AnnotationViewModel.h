#pragma once

#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/render/LineRenderer.h"
#include "model/outline/ScopedOutline.h"

namespace engine {
class RectTransform;
class UiText;
}  // namespace engine

namespace brindlow {

class IMeshNodeLookup;
struct SnapshotAnnotation;

// A label of a stage, with a leader line to the point that it explains. It outlines the parts that it refers to.
// Its object is a child of the model's root; its first child carries the text and is turned to the user once.
class AnnotationViewModel : public engine::Component {
  RECORD(AnnotationViewModel);
  using Requires = engine::Companions<engine::LineRenderer>;

  void Initialise(const IMeshNodeLookup& lookup, const SnapshotAnnotation& annotation);

 protected:
  void OnDestroy() override;

 private:
  struct LinkedPart {
    ScopedOutline outline;
    float formerWidth;
  };
  void DrawLeader(engine::Vec3 anchor);
  void OutlineParts(const IMeshNodeLookup& lookup, const SnapshotAnnotation& annotation);

  engine::Ref<engine::RectTransform> canvasRT_;
  engine::Ref<engine::UiText> text_;
  bool keepAboveFloor_ = true;
  std::vector<LinkedPart> associationLinkedParts_;
};

}  // namespace brindlow
