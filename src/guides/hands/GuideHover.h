#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "guides/hands/GuideTarget.h"
#include "layout/editing/grab/GrabHighlight.h"
#include "ui/ToolScope.h"

namespace brindlow {

class GuidesGrabBehaviour;

// Finds and marks what the pointer rests on in a guide: with a box or a white outline for the author, with a green
// outline for the operator where a part has a ghost to go to.
class GuideHover {
 public:
  explicit GuideHover(const GuidesGrabBehaviour& hand) : hand_(hand) {}

  void Update();                       // each frame in which the hand is free
  void Refresh() { isStale_ = true; }  // looks again, even if the pointer has not moved
  void HideBoundingBoxes();            // and the operator's outlines
  void Clear();

  const GuideTarget& Target() const { return target_; }
  engine::SceneObject* FocusedObject() const { return focusedObject_; }

 private:
  void Focus(engine::SceneObject* focused);
  std::shared_ptr<engine::Material> BoxMaterial() const;
  void OutlineForAuthor() const;
  void OutlineForOperator();
  void ShowOverlay();

  const GuidesGrabBehaviour& hand_;
  engine::Ref<engine::SceneObject> focusedObject_;
  GuideTarget target_;
  std::optional<GrabHighlight> box_;
  std::vector<ScopedOutline> activeOutlineEffects_;
  ToolScope sceneryOverlay_;
  bool isStale_ = false;
};

}  // namespace brindlow
