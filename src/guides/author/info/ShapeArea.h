/*
 * Declares the part of the info panel through which an author changes a shape. A newly highlighted
 * object arrives through LateNewObjectHighlighted, while the public methods take input for the
 * label, the colour picker and the scaling mode. The shape under edit is remembered in
 * editedShape_, along with whether scaling is on, so these outlast a single call.
 */
#pragma once

#include <string>

#include "engine/core/Ref.h"
#include "guides/author/controls/AuthorPanelArea.h"
#include "layout/editing/grab/TransformScaler.h"

namespace engine {
// Forward declarations are enough for types held by Ref or passed by pointer. TransformScaler
// needs its header, because its nested ScalingMode appears in a signature.
class ColorPicker;
class InputField;
class SceneObject;
class Toggle;
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

class CADNode;
class GuideShape;
class GuidesObject;

// The controls of the info panel for a shape: its animation, form, label, colour and size.
class ShapeArea : public AuthorPanelArea {
  RECORD(ShapeArea);

 public:
  void LateNewObjectHighlighted(GuidesObject& guidesObject, CADNode* cadNode) override;
  void UpdateButtonText();
  void UpdateLabelButton();

  void SetShapeLabelInputPanelActive(bool active);
  void OnShapeLabelKeyboardClosed(const std::string& text);  // the field's edit has ended, by whichever keyboard
  void SetColorPickerAreaActive(bool active);
  void OnColorPickerValueChanged();
  void SetScalingModeActive(bool active, TransformScaler::ScalingMode mode);

 protected:
  void OnUpdate() override;
  void OnDisable() override;

 private:
  GuideShape* DisplayedShape() const;
  void EndEditing();

  engine::Ref<engine::SceneObject> shapeLabelInputPanel_, colorPickerObject_, addLabelButton_, removeLabelButton_;
  engine::Ref<engine::InputField> shapeLabelInputField_;
  engine::Ref<engine::UiText> animationButtonText_, arrowCurvatureText_, handTypeText_;
  engine::Ref<engine::ColorPicker> colorPicker_;
  engine::Ref<engine::UiImage> colorButton_;
  engine::Ref<engine::Toggle> scaleToggle_, scaleXToggle_, scaleYToggle_, scaleZToggle_;
  engine::Ref<GuideShape> editedShape_;
  bool isScaling_ = false;
};

}  // namespace brindlow
