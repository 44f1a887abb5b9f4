#pragma once

#include "engine/core/Routine.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

enum class AxisType { TranslateX, TranslateY, TranslateZ, RotateX, RotateY, RotateZ };
ENUM_NAMES(AxisType, TranslateX, TranslateY, TranslateZ, RotateX, RotateY, RotateZ)

// The axes gizmo, a tool for testing: arrows move a target along one axis, rings turn it about one. With a test object,
// the key Space shows the gizmo on it in local axes, and B in world axes. Template: AxesGizmo.
class AxesController : public engine::Component {
  RECORD(AxesController);

 public:
  void ShowOnTransform(engine::SceneObject& transform, bool local);
  void Manipulate(AxisType axis);  // follows the pointer until it is released
  void Release() { grab_.Stop(); }

  // No caller yet.
  bool AxisGrabbed() const { return grab_.IsRunning(); }

 protected:
  void OnUpdate() override;

 private:
  engine::Routine Follow(AxisType type);

  engine::Ref<engine::SceneObject> axesTransform_, testObject_;
  engine::Ref<engine::SceneObject> targetTransform_;
  engine::Quat rotationOffset_ = engine::kNoRotation;  // from the gizmo's rotation to the target's
  engine::RoutineHandle grab_;
};

}  // namespace brindlow
