#pragma once

#include <string>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/ui/PointerEvent.h"

namespace engine {
class LineRenderer;
class UiText;
}  // namespace engine

namespace brindlow {

class GazeRayHandler;

// A name tag on a leader line from a point of an object. The user can drag it with a ray.
class BaseLabel : public engine::Component, public engine::IPointerDownHandler, public engine::IPointerUpHandler {
  RECORD(BaseLabel);

 public:
  enum class LabelType { Standard, CorrectSelection, IncorrectSelection, Shape };

  LabelType Type() const { return type_; }
  engine::Vec3 LinePoint() const;  // in the world; it follows the object

  void SetLabelActiveState(bool isActive);
  void IncreaseDistance(engine::Vec3 centre);  // by a quarter of a metre
  void DestroyLabel();                         // at once

  void OnPointerDown(const engine::PointerEvent& event) override;
  void OnPointerUp(const engine::PointerEvent& event) override;

 protected:
  virtual bool IsObjectShown() const = 0;
  virtual bool FollowsObject() const { return true; }

  void SetText(const std::string& text);  // also the name of its object
  // Puts it between the point and the user, clear of the object's bounds.
  void SetLabelPoints(engine::Vec3 linePoint, engine::SceneObject& relativeTransform,
                      const engine::Bounds& boundsOfObject);
  void OnUpdate() override;
  void OnDisable() override { draggingRay_ = nullptr; }

  LabelType type_ = LabelType::Standard;
  engine::Ref<engine::SceneObject> canvas_;

 private:
  void Move(engine::Vec3 linePoint);

  engine::Ref<engine::UiText> labelText_;
  engine::Ref<engine::LineRenderer> line_;

  engine::Ref<engine::SceneObject> objectsTransform_;
  engine::Vec3 localLinePoint_{0};
  engine::Vec3 labelOffset_{0};  // from the line point
  engine::RoutineHandle raycasterDelay_;

  engine::Ref<GazeRayHandler> draggingRay_;
  float pointerDistance_ = 0;
  engine::Vec3 grabOffset_{0};  // from where the ray holds it
};

}  // namespace brindlow
