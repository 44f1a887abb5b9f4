#pragma once

#include <memory>
#include <string>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "pathanalysis/analysis/CMAState.h"

namespace engine {
class Sprite;
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

class AnalysisTargetComponent;
class ButtonBehaviour;
class UITooltipBehaviour;

// A target of motion analysis in the panel's list: whether it has been moved, and whether its orientation counts.
class PathAnalysisTargetDetailsRow : public engine::Component {
  RECORD(PathAnalysisTargetDetailsRow);

 public:
  void SetLinkedContent(AnalysisTargetComponent* target);
  void UpdateMovedStatus(bool isAtEndPositionAndRotation);
  void SetCMAState(CMAState state);  // the choice about the orientation is fixed when the start is confirmed
  void UpdateRotationIsRequiredButtonTooltip();

  void OnResetAnalysisTargetButtonPressed();
  void OnRotationIsRequiredButtonPressed();

 private:
  // Set in the scene.
  engine::Ref<engine::UiImage> iconImage_, movedStatusImage_, rotationRequiredImage_;
  engine::Ref<engine::UiText> nameText_;
  engine::Ref<engine::SceneObject> selectedStateMarker_;
  engine::Ref<ButtonBehaviour> resetButton_;
  engine::Ref<UITooltipBehaviour> movedStatusTooltip_, rotationRequiredTooltip_;
  std::shared_ptr<engine::Sprite> defaultComponentIcon_, rotationRequiredSprite_, rotationNotRequiredSprite_;
  engine::Color notMovedColour_{1, 0, 0, 1}, movedColour_{0, 1, 0, 1};
  std::string notMovedText_, movedText_;
  std::string rotationRequiredText_ = "Component's Orientation must match";
  std::string rotationNotRequiredText_ = "Component's Orientation doesn't need to match";

  engine::Ref<AnalysisTargetComponent> target_;
  CMAState state_ = CMAState::SelectComponent;
  bool rotationIsRequired_ = false;
};

}  // namespace brindlow
