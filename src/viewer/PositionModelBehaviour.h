#pragma once

#include <memory>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/render/Material.h"

namespace brindlow {

// Places a model that was just opened. While this is enabled, the model floats in a transparent box in front of the
// user's head. The trigger leaves it where it is, unless that is below the floor; a click of the thumbstick drops it to
// the floor.
class PositionModelBehaviour : public engine::Component {
  RECORD(PositionModelBehaviour);

 public:
  static constexpr float kPadding = 0.01f;  // metres that the box is larger than the model

  void SetMaterial(std::shared_ptr<engine::Material> material);
  bool IsPlacing() const { return IsEnabled() || drop_.IsRunning(); }
  void Cancel();  // ends placing, and a drop that is under way

  // No caller yet.
  void SetBoxParent(engine::SceneObject& parent);

 protected:
  void OnWake() override;
  void OnEnable() override;
  void OnUpdate() override;
  void OnDisable() override;
  void OnDestroy() override;

 private:
  engine::Routine ResizeBoundingBox();
  void FollowHead();
  void TriggerHandler();
  void TouchpadHandler();
  engine::Routine Drop();

  std::shared_ptr<engine::Material> boxMaterial_;
  engine::Ref<engine::SceneObject> box_;
  float distance_ = 0;  // from the head; 0 until the box is sized
  engine::RoutineHandle sizing_, drop_;
};

}  // namespace brindlow
