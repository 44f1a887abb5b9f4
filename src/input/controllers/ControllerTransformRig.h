#pragma once

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

// The attachment points on a controller's model: its buttons, and where tools and canvases go. Those that a model lacks
// are none.
class ControllerTransformRig : public engine::Component {
  RECORD(ControllerTransformRig);

 public:
  engine::SceneObject* TriggerPosition() const { return triggerPosition_; }
  engine::SceneObject* GripPosition() const { return gripPosition_; }
  engine::SceneObject* DirectionalInputPosition() const { return directionalInputPosition_; }
  engine::SceneObject* MenuButtonPosition() const { return menuButtonPosition_; }
  engine::SceneObject* AdditionalButtonPosition() const { return additionalButtonPosition_; }
  engine::SceneObject* ToolsAnchorPosition() const { return toolsAnchorPosition_; }
  engine::SceneObject* ControllerCanvasAnchorPosition() const { return controllerCanvasAnchorPosition_; }

 private:
  engine::Ref<engine::SceneObject> triggerPosition_, gripPosition_, directionalInputPosition_, menuButtonPosition_,
      additionalButtonPosition_, toolsAnchorPosition_, controllerCanvasAnchorPosition_;
};

}  // namespace brindlow
