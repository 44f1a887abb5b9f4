#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "input/hints/ControllerTooltipMessage.h"

namespace engine {
class LineRenderer;
class RectTransform;
class UiText;
}  // namespace engine

namespace brindlow {

// On which side of the line's end the label lies.
enum class ControllerTooltipOrientation { Above, Below, Left, Right };
ENUM_NAMES(ControllerTooltipOrientation, Above, Below, Left, Right)

// A label on a controller, with a line to the button that it explains.
class ControllerTooltip : public engine::Component {
  RECORD(ControllerTooltip);

 public:
  void Initialise();
  void SetMessage(const ControllerTooltipMessage& message, bool isDefaultMessage);
  void SetMessage(const std::string& title, const std::string& body, bool isDefaultMessage);
  void SetDefault(std::string title, std::string body);  // without showing it
  void RestoreDefaultMessage();                          // hides the tooltip when there is none
  void ClearDefaultMessage() { SetDefault({}, {}); }

  // With false, as when the model lacks the button, it is never shown.
  void SetValidTooltip(bool isValid) { validTooltip_ = isValid; }
  void SetTooltipActive(bool isActive);
  void SetLineActive(bool isActive);
  void EnsureNodeDisabled();
  void DisableAfterElapsedTime(float seconds);

  // The line follows the object.
  void SetOriginTarget(engine::SceneObject* target) { linkedTo_ = target; }
  void MatchControllerTooltipTransform(const ControllerTooltip& other);
  void RecalculateLineRendererPositions();
  engine::Vec3 GetElbowPosition() const;

  // No caller yet.
  void SetLabelCanvasOrientation(ControllerTooltipOrientation orientation);

 protected:
  void OnEnable() override { ShowOriginNode(); }
  void OnLateUpdate() override;

 private:
  void ShowOriginNode();
  void KeepInWindow();

  ControllerTooltipOrientation orientation_ = ControllerTooltipOrientation::Left;
  engine::Ref<engine::LineRenderer> line_;
  float elbowOffset_ = 0.05f;
  engine::Ref<engine::SceneObject> customElbowTransform_;
  engine::Ref<engine::SceneObject> originNode_;  // marks the button's end of the line
  engine::Ref<engine::SceneObject> linkedTo_;
  engine::Ref<engine::SceneObject> labelNode_;
  engine::Ref<engine::RectTransform> labelRectTransform_;
  engine::Ref<engine::UiText> titleText_, bodyText_;
  bool hasInitialised_ = false;
  bool lineEnabled_ = false;
  std::string defaultTitleText_, defaultBodyText_;
  double timeToDisable_ = -1;
  bool validTooltip_ = true;
};

}  // namespace brindlow
