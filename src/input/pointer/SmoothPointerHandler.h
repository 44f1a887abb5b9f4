#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "input/pointer/PointerSmoothingSettings.h"

namespace engine {
class Material;
}

namespace brindlow {

class BezierCurvePath;
class KelvaneControllerHandler;

// The pointer that the user sees: follows the hand smoothly, and draws its line to where the ray ends.
class SmoothPointerHandler : public engine::Component {
  RECORD(SmoothPointerHandler);

 public:
  engine::Event<bool> OnPointerActiveStatusChanged;

  // An inactive pointer doesn't follow the hand, isn't drawn and doesn't update its ray.
  bool PointerActive() const { return pointerActive_; }
  bool IsPointing() const;  // false for the hand that rests at a desk: its ray meets nothing
  void SetPointerActive(bool isActive);
  void SetPointerVisible(bool isVisible);                          // transparent otherwise
  void SetLineHidden(bool isHidden) { isLineHidden_ = isHidden; }  // not drawn at all; the pointer still works
  void SetPointerMat(std::shared_ptr<engine::Material> material);
  void SetPointerSmoothingSetting(const PointerSmoothingSettings& settings) { currentSmoothingParameters_ = settings; }

  engine::Vec3 RayEndPosition() const { return rayEndPosition_; }
  void SetRayEndPosition(engine::Vec3 position) { rayEndPosition_ = position; }

  engine::SceneObject* RayOrigin() const;              // what it follows
  void MoveRayOrigin(engine::SceneObject* transform);  // onto a tool in the hand, until that is destroyed
  void ResetRayOrigin() { transformToFollow_ = nullptr; }

  // Each frame, as soon as the hands have moved.
  void Follow();

 protected:
  void OnWake() override;
  void OnBeforeRender() override;

 private:
  bool IsDrawn() const;
  void FollowPosition();
  void FollowRotation();
  void UpdateCurvePointer();

  engine::Ref<engine::SceneObject> pointerTransform_;
  engine::Ref<engine::SceneObject> pointerTargetTransform_;
  engine::Ref<engine::SceneObject> transformToFollow_;  // none: the target on the controller
  engine::Ref<BezierCurvePath> bezierCurvePath_;
  engine::Ref<KelvaneControllerHandler> controllerHandler_;
  PointerSmoothingSettings currentSmoothingParameters_;
  engine::Vec3 rayEndPosition_{1};
  bool pointerStartsActive_ = true;
  bool pointerActive_ = false;
  bool isLineHidden_ = false;
};

}  // namespace brindlow
