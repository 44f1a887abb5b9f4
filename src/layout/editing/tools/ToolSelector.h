/*
 * Declares the tool panel, which stands between its controls and the tool manager. The manager's
 * calls set up and refresh what is shown, while the handlers pass the user's choices on to the
 * manager or, for the line type, to the line manager. No width or colour is stored here beyond
 * what the controls display, so a change made elsewhere has to be shown through the first group of
 * methods.
 */
#pragma once

#include <memory>
#include <vector>

#include "layout/editing/tools/LayoutToolSelectButton.h"
#include "layout/editing/tools/ToolWidthToggle.h"
#include "layoutmodel/package/ToolLines.h"
#include "ui/lists/RowList.h"
#include "ui/panels/BasePanelBehaviour.h"

namespace engine {
class ColorPicker;
class InputField;
class Slider;
class Toggle;
}  // namespace engine

namespace brindlow {

class ButtonBehaviour;

// The panel of the drawing tools: the tool, its width, the line type and the colour.
class ToolSelector : public BasePanelBehaviour {
  RECORD(ToolSelector);

 public:
  // For the tool manager.
  void Initialise();
  // Rebuilds the buttons and empties the hand. The buttons are linked to the tools themselves.
  void SetAvailableTools(const std::vector<engine::Ref<LayoutTool>>& tools);
  void ResetInterface();
  // Null stands for an empty hand.
  void SetCurrentTool(const LayoutTool* tool);
  // Moves the mark only; the tool's width is not touched.
  void SetEnabledWidthToggle(int presetIndex);
  void UpdateColorDisplay(engine::Color colour);

  // For its own controls. Widths are in millimetres.
  void ToolSelectButtonPressed(LayoutTool* tool);
  void OnWidthSliderValueChanged(float width);
  void OnSliderMinusButtonPressed();
  void OnSliderPlusButtonPressed();
  void OnSliderToggled();
  void OnWidthTextValueChanged();
  // Switching to the text field applies what is already written in it.
  void OnTextToggled() { OnWidthTextValueChanged(); }
  void OnRibbonLineToggled(bool isOn) { ChooseLineType(isOn, LineType::FlatRibbon); }
  void OnTriangleLineToggled(bool isOn) { ChooseLineType(isOn, LineType::Triangle); }
  void OnSquareLineToggled(bool isOn) { ChooseLineType(isOn, LineType::Square); }
  void OnCircleLineToggled(bool isOn) { ChooseLineType(isOn, LineType::Circle); }
  void OnColorPickerButtonPressed();
  void OnBackToToolSelectButtonPressed() { SetInterfaceState(InterfaceState::ToolSelect); }
  void OnEraseAllButtonPressed();

 private:
  enum class InterfaceState { ToolSelect, ColorPicker };

  // A further state needs its own page switched here, or both pages would be hidden.
  void SetInterfaceState(InterfaceState state);
  static void ChooseLineType(bool isOn, LineType type);
  void ShowWidths(const LayoutTool& tool);
  void ShowSliderValue();
  // The index counts only for a preset.
  void ShowWidthChoice(LayoutTool::WidthType type, int presetIndex = -1);
  void ShowSelectedTool(const LayoutTool* tool);

  engine::Ref<ToolManager> toolManager_;
  engine::Ref<engine::SceneObject> toolSelectionPanel_, colourPickerPanel_, toolWidthOptionsPanel_,
      noWidthOptionsPanel_, toolSelectButtonParent_, toolWidthToggleParent_;
  std::shared_ptr<engine::Template> toolButtonTemplate_, widthToggleTemplate_;
  std::shared_ptr<engine::Sprite> noToolSprite_;
  engine::Ref<engine::UiImage> toolIconImage_, colorPickerSwatch_;
  engine::Ref<engine::UiText> toolDescriptionText_, sliderWidthText_;
  engine::Ref<engine::Toggle> widthSliderToggle_, widthTextToggle_;
  engine::Ref<engine::Slider> widthSlider_;
  engine::Ref<engine::InputField> widthTextInput_;
  engine::Ref<ButtonBehaviour> sliderMinusButton_, sliderPlusButton_;
  engine::Ref<engine::ColorPicker> colorPicker_;

  RowList<LayoutToolSelectButton> toolSelectButtons_;  // the first is for no tool
  // In the order of the tool's available widths, so that a toggle's position is its preset index.
  RowList<ToolWidthToggle> widthToggles_;
};

}  // namespace brindlow
