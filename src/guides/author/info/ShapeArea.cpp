/*
 * Runs the controls for a displayed shape: its label, color, scaling and the captions of its
 * buttons. The shape is fetched from the info panel for each action, while editedShape_ only
 * serves to notice that another one was highlighted, which ends unfinished editing. Changes to
 * label and color go through ShapeMethods, and scaling is left to the shared TransformScaler,
 * whose mode is read back in OnUpdate to set the toggles.
 */
#include "guides/author/info/ShapeArea.h"

#include <utility>

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/math/Types.h"
#include "engine/ui/ColorPicker.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "guides/author/controls/EnumCaption.h"
#include "guides/author/info/AuthorMenuInfoPanel.h"
#include "guides/hands/GuidesManipulationHandler.h"
#include "guides/objects/AreaShape.h"
#include "guides/objects/ArrowShape.h"
#include "guides/objects/GuideShape.h"
#include "guides/objects/GuidesObject.h"
#include "guides/objects/HandShape.h"
#include "guides/objects/ShapeMethods.h"
#include "guides/objects/ShapeType.h"
#include "model/tree/CADNode.h"
#include "ui/keyboard/InputFieldSelectBehaviour.h"

using namespace engine;

namespace brindlow {

COMPONENT(ShapeArea, BASE(AuthorPanelArea), FIELD(shapeLabelInputPanel_).Required(),
          FIELD(colorPickerObject_).Required(), FIELD(addLabelButton_).Required(), FIELD(removeLabelButton_).Required(),
          FIELD(shapeLabelInputField_).Required(), FIELD(animationButtonText_).Required(),
          FIELD(arrowCurvatureText_).Required(), FIELD(handTypeText_).Required(), FIELD(colorPicker_).Required(),
          FIELD(colorButton_).Required(), FIELD(scaleToggle_).Required(), FIELD(scaleXToggle_).Required(),
          FIELD(scaleYToggle_).Required(), FIELD(scaleZToggle_).Required(), METHOD(SetShapeLabelInputPanelActive),
          METHOD(OnShapeLabelKeyboardClosed), METHOD(SetColorPickerAreaActive), METHOD(OnColorPickerValueChanged))

using ScalingMode = TransformScaler::ScalingMode;

GuideShape* ShapeArea::DisplayedShape() const {
  // Gives null both when nothing is displayed and when the object is not a shape, so callers need
  // just one test.
  return dynamic_cast<GuideShape*>(AuthorMenuInfoPanel::Instance->CurrentlyDisplayedObject());
}

void ShapeArea::LateNewObjectHighlighted(GuidesObject& guidesObject, CADNode* cadNode) {
  AuthorPanelArea::LateNewObjectHighlighted(guidesObject, cadNode);
  GuideShape* shape = DisplayedShape();
  // Stores the new shape and compares the old one. Highlighting the same shape again leaves an
  // open color picker or label field alone, but going from one shape to another, or to an object
  // that is no shape, closes them. It stands before the visibility test so that it also happens
  // when the area is hidden.
  if (std::exchange(editedShape_, shape).Get() != shape) EndEditing();
  if (!IsVisible() || !shape) return;
  UpdateLabelButton();
  UpdateButtonText();
  if (const auto* area = dynamic_cast<AreaShape*>(shape)) {
    colorButton_->SetColor(area->AreaShapeColor());
    // Set quietly, so that showing a shape's color is not taken for a choice by the author.
    colorPicker_->SetColorQuietly(area->AreaShapeColor());
  }
}

void ShapeArea::OnDisable() {
  EndEditing();
}

void ShapeArea::EndEditing() {
  // Scaling is switched off only if this area asked for it.
  if (isScaling_) SetScalingModeActive(false, ScalingMode::Off);
  if (colorPickerObject_) SetColorPickerAreaActive(false);
  if (shapeLabelInputPanel_) SetShapeLabelInputPanelActive(false);
}

void ShapeArea::UpdateButtonText() {
  const GuideShape* shape = DisplayedShape();
  if (!shape) return;
  animationButtonText_->SetText(EnumCaption(shape->CurrentAnimation()));
  // Captions that belong to another type of shape are left as they were.
  if (const auto* arrow = dynamic_cast<const ArrowShape*>(shape))
    arrowCurvatureText_->SetText(EnumCaption(arrow->CurrentCurvature()));
  if (const auto* hand = dynamic_cast<const HandShape*>(shape)) handTypeText_->SetText(EnumCaption(hand->HandType()));
}

// Label -----------------------------------------------------------------------------------------------

void ShapeArea::UpdateLabelButton() {
  GuideShape* shape = DisplayedShape();
  if (!shape) return;
  // Exactly one of the two buttons shows at a time.
  addLabelButton_->SetActive(!shape->HasLabel());
  removeLabelButton_->SetActive(shape->HasLabel());
}

void ShapeArea::SetShapeLabelInputPanelActive(bool active) {
  // Cleared before the panel is hidden, because hiding ends the edit and would otherwise send the
  // typed text a second time.
  shapeLabelInputField_->SetTextQuietly("");
  shapeLabelInputPanel_->SetActive(active);
  if (active) shapeLabelInputField_->Owner().Get<InputFieldSelectBehaviour>()->BeginTyping();
}

// Hiding the field ends its edit once more, with no text.
void ShapeArea::OnShapeLabelKeyboardClosed(const std::string& text) {
  if (text.empty()) return;
  if (GuideShape* shape = DisplayedShape()) ShapeMethods::AddShapeLabel(*shape, text);
  // Leads back into this method with an empty text, which the test at the top stops.
  SetShapeLabelInputPanelActive(false);
  UpdateLabelButton();
}

// Colour and size -------------------------------------------------------------------------------------

void ShapeArea::SetColorPickerAreaActive(bool active) {
  colorPickerObject_->SetActive(active);
}

void ShapeArea::OnColorPickerValueChanged() {
  // Only area shapes take a color here; for others the picker's change is dropped.
  auto* area = dynamic_cast<AreaShape*>(DisplayedShape());
  if (!area) return;
  ShapeMethods::SetShapeColor(*area, colorPicker_->Color());
  colorButton_->SetColor(colorPicker_->Color());
}

void ShapeArea::SetScalingModeActive(bool active, ScalingMode mode) {
  TransformScaler* scaler = TransformScaler::Instance;
  if (!scaler) return;
  // Asking for scaling with no shape displayed counts as switching it off.
  isScaling_ = active && DisplayedShape();
  if (!isScaling_) return scaler->SetScalingModeOff();
  // Ended first, so that the hands and the scaler do not both change the shape.
  if (GuidesManipulationHandler::IsManipulating()) GuidesManipulationHandler::EndManipulation();
  scaler->SetScalingModeOn(mode, DisplayedShape()->ActiveTransform());
}

// The manipulation box switches scaling off, too.
void ShapeArea::OnUpdate() {
  // Reads the scaler instead of isScaling_, which is not told when scaling ends elsewhere. In mode
  // ScaleX the general toggle and the X toggle are on, Y and Z off; without a scaler all four are
  // off.
  const ScalingMode mode = TransformScaler::Instance ? TransformScaler::Instance->CurrentMode() : ScalingMode::Off;
  scaleToggle_->SetOnQuietly(mode != ScalingMode::Off);
  scaleXToggle_->SetOnQuietly(mode == ScalingMode::ScaleX);
  scaleYToggle_->SetOnQuietly(mode == ScalingMode::ScaleY);
  scaleZToggle_->SetOnQuietly(mode == ScalingMode::ScaleZ);
}

}  // namespace brindlow
