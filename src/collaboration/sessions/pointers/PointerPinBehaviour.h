#pragma once

#include <memory>
#include <string>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "shell/PointerInterfaces.h"

namespace engine {
class Material;
class UiText;
}  // namespace engine

namespace brindlow {

class LookAtCamera;

// A pin that a user has stuck into a part. It shows a label when a ray rests on it. It shrinks with the model but
// doesn't grow with it, and its label does neither.
class PointerPinBehaviour : public engine::Component, public IGazeEnterExitHandler {
  RECORD(PointerPinBehaviour);

 public:
  void SetPointerPinName(const std::string& userName);  // makes it that other user's
  void SetAsLocalPin();
  void SetMaterial(const std::shared_ptr<engine::Material>& material);
  static float UnitScaleOf(int componentInstanceId);  // metres in a unit of a pin's position as it is sent
  void AttachTo(engine::SceneObject& part);  // keeps its pose, and takes the size that it would have at full scale
  void AdjustPinScale(float scale);          // to the model's

  void OnGazeEnter(IGazeRay* ray) override;
  void OnGazeExit(IGazeRay* ray) override;
  std::string GetName() const override { return Owner().Name(); }

 protected:
  void OnStart() override;
  void OnDisable() override;

 private:
  engine::Routine BeginDisplayingName();
  void BeginHidingName();

  engine::Ref<engine::SceneObject> pointerPinNameAnchor_, pointerPinNameCanvas_;
  engine::Ref<engine::UiText> pointerPinName_;
  engine::Ref<LookAtCamera> lookAtCamera_;
  float delayTime_ = 0.5f;  // seconds before the label shows

  bool isClientPin_ = false;
  engine::RoutineHandle hover_;
  engine::Vec3 originalPointerScale_{1}, originalTooltipScale_{1};
};

}  // namespace brindlow
