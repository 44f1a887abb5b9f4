#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "protocol/StringVector3Struct.h"
#include "shell/PointerInterfaces.h"

namespace brindlow {

class TextTipBehaviour;

// An end of a ruler: the cap by which it is dragged, and the attachment point that it follows.
class RulerEndNode : public engine::Component, public IGazeEnterExitHandler {
  RECORD(RulerEndNode);

 public:
  // The point was picked on a swap alternative, but is attached to the original component.
  bool AttachedToOriginalComponent = false;

  engine::SceneObject* AttachmentPoint() const { return attachmentPoint_; }
  engine::SceneObject* AttachmentPointParent() const { return attachmentPoint_ ? attachmentPoint_->Parent() : nullptr; }
  void AttachTo(engine::SceneObject& parent, engine::Vec3 localPosition);
  StringVector3Struct SharedPoint() const;  // as it is sent to the other users

  void CanModify(bool canModify) { canModify_ = canModify; }
  void SetCollidable(bool isCollidable);

  void OnGazeEnter(IGazeRay* ray) override;
  void OnGazeExit(IGazeRay* ray) override;
  std::string GetName() const override { return Owner().Name(); }

 protected:
  void OnDestroy() override;

 private:
  engine::Ref<engine::SceneObject> attachmentPoint_;
  engine::Ref<TextTipBehaviour> textTip_;
  bool canModify_ = false;
};

}  // namespace brindlow
