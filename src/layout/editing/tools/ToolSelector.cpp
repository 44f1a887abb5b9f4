/*
 * Fills and answers the panel on which a drawing tool, its width, the line type and the colour are
 * chosen. The tool in the hand, its width and the colour belong to the tool manager: the controls
 * hand their input to it, and the panel reads them back when it has to show them.
 * SetAvailableTools builds the tool buttons, SetCurrentTool refreshes the panel for a tool, and
 * the width handlers then act on the tool that is held. Refreshing goes through the quiet setters,
 * apart from the plus and minus buttons, which move the slider as a user would.
 */
#include "layout/editing/tools/ToolSelector.h"

#include "engine/data/Fields.h"
#include "engine/data/Text.h"
#include "engine/ui/ColorPicker.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "layout/editing/menu/InteractionMenuLayoutManager.h"
#include "layout/editing/tools/DrawMeshLineManager.h"
#include "layout/editing/tools/ToolManager.h"
#include "shell/ExperienceState.h"
#include "shell/SessionState.h"
#include "ui/feedback/ButtonBehaviour.h"
#include "ui/messages/QuestionDialogViewModel.h"
#include "ui/panels/PanelPlacement.h"

namespace brindlow {

using WidthType = LayoutTool::WidthType;

// Everything but the tool manager and the sprite for no tool is required. The names must follow
// any renaming of the members.
COMPONENT(ToolSelector, BASE(BasePanelBehaviour), FIELD(toolManager_), FIELD(toolSelectionPanel_).Required(),
          FIELD(colourPickerPanel_).Required(), FIELD(toolWidthOptionsPanel_).Required(),
          FIELD(noWidthOptionsPanel_).Required(), FIELD(toolSelectButtonParent_).Required(),
          FIELD(toolWidthToggleParent_).Required(), FIELD(toolButtonTemplate_).Required(),
          FIELD(widthToggleTemplate_).Required(), FIELD(noToolSprite_), FIELD(toolIconImage_).Required(),
          FIELD(colorPickerSwatch_).Required(), FIELD(toolDescriptionText_).Required(),
          FIELD(sliderWidthText_).Required(), FIELD(widthSliderToggle_).Required(), FIELD(widthTextToggle_).Required(),
          FIELD(widthSlider_).Required(), FIELD(widthTextInput_).Required(), FIELD(sliderMinusButton_).Required(),
          FIELD(sliderPlusButton_).Required(), FIELD(colorPicker_).Required(), METHOD(OnWidthSliderValueChanged),
          METHOD(OnSliderMinusButtonPressed), METHOD(OnSliderPlusButtonPressed), METHOD(OnSliderToggled),
          METHOD(OnWidthTextValueChanged), METHOD(OnTextToggled), METHOD(OnRibbonLineToggled),
          METHOD(OnTriangleLineToggled), METHOD(OnSquareLineToggled), METHOD(OnCircleLineToggled),
          METHOD(OnColorPickerButtonPressed), METHOD(OnBackToToolSelectButtonPressed), METHOD(OnEraseAllButtonPressed))

namespace {

// Tools keep widths in metres and the panel works in millimetres: 0.005 is shown as 5, and 5 is
// divided back to 0.005.
constexpr float CONVERT_TO_MM_VALUE = 1000;
constexpr int kDecimals = 3;

}  // namespace

void ToolSelector::Initialise() {
  // A repeated call must not put an open panel back to its first page and hide it.
  if (HasPanelInitialised()) return;
  InitialisePanel();
  OpenBesideMenu(*this);
  SetInterfaceState(InterfaceState::ToolSelect);
  SetPanelIsShowing(false);
}

// Both pages are compared with the same state, so one is switched on as the other goes off.
void ToolSelector::SetInterfaceState(InterfaceState state) {
  toolSelectionPanel_->SetActive(state == InterfaceState::ToolSelect);
  colourPickerPanel_->SetActive(state == InterfaceState::ColorPicker);
}

// A null tool matches the button for no tool, whose link is null as well.
void ToolSelector::ResetInterface() {
  ShowSelectedTool(nullptr);
  SetInterfaceState(InterfaceState::ToolSelect);
}

// The tool --------------------------------------------------------------------------------------------

void ToolSelector::SetAvailableTools(const std::vector<engine::Ref<LayoutTool>>& tools) {
  // One button more than there are tools: with three tools, button 0 is linked to null and buttons
  // 1 to 3 to tools 0 to 2.
  toolSelectButtons_.Show(*toolButtonTemplate_, *toolSelectButtonParent_, tools.size() + 1,
                          [&](LayoutToolSelectButton& button, size_t i) {
                            button.SetLinkedTool(this, i == 0 ? nullptr : tools[i - 1].Get());
                            if (i == 0) button.SetVisualElements(noToolSprite_, "No Tool");
                          });
  // A new list starts with an empty hand, whatever was held before.
  toolManager_->Unequip();
}

// Null comes from the button for no tool and empties the hand.
void ToolSelector::ToolSelectButtonPressed(LayoutTool* tool) {
  if (tool)
    toolManager_->EquipTool(*tool);
  else
    toolManager_->Unequip();
}

void ToolSelector::SetCurrentTool(const LayoutTool* tool) {
  toolIconImage_->Owner().SetActive(tool && tool->IconSprite());
  toolDescriptionText_->SetText(tool ? tool->Description() : "No Tool selected");
  // An eraser has no width to choose, so it gets the same substitute panel as an empty hand.
  const bool hasWidth = tool && !tool->IsEraser();
  toolWidthOptionsPanel_->SetActive(hasWidth);
  noWidthOptionsPanel_->SetActive(!hasWidth);
  // Without a tool the old sprite and widths stay in their controls, which have just been hidden.
  if (tool) {
    toolIconImage_->SetSprite(tool->IconSprite());
    ShowWidths(*tool);
  }
  // While a guide is running the marked button stays as it is; the icon, the description and the
  // widths still follow the tool.
  if (!ExperienceState::Instance().IsGuideRunning()) ShowSelectedTool(tool);
}

void ToolSelector::ShowSelectedTool(const LayoutTool* tool) {
  for (LayoutToolSelectButton* button : toolSelectButtons_)
    button->SetButtonSelectedState(button->LinkedTool() == tool);
}

// Tool width ------------------------------------------------------------------------------------------

void ToolSelector::ShowWidths(const LayoutTool& tool) {
  // A width below the slider's range is shown at its minimum: with a minimum of 1, a stored 0.0005
  // m would be 0.5 and shows as 1. The tool keeps its own width, and the text field below shows
  // its value without this limit.
  widthSlider_->SetValueQuietly(std::max(tool.CurrentSliderWidth() * CONVERT_TO_MM_VALUE, widthSlider_->Minimum()));
  ShowSliderValue();
  widthTextInput_->SetTextQuietly(engine::PlainNumber(tool.CurrentTextWidth() * CONVERT_TO_MM_VALUE, kDecimals));
  widthToggles_.Show(*widthToggleTemplate_, *toolWidthToggleParent_, tool.AvailableWidths().size(),
                     [&](ToolWidthToggle& toggle, size_t i) {
                       toggle.Initialise(toolManager_);
                       toggle.SetLinkedTool(tool, static_cast<int>(i), CONVERT_TO_MM_VALUE, "mm");
                     });
  // Has to come last, because it marks the toggles that were just made for this tool.
  ShowWidthChoice(tool.ToolWidthType(), tool.CurrentWidthIndex());
}

void ToolSelector::ShowSliderValue() {
  const float width = widthSlider_->Value();
  sliderWidthText_->SetText(engine::PlainNumber(width, kDecimals) + "mm");
  // The step buttons go dead at the ends of the range: at the minimum only plus can be pressed, at
  // the maximum only minus.
  sliderMinusButton_->SetInteractable(width > widthSlider_->Minimum());
  sliderPlusButton_->SetInteractable(width < widthSlider_->Maximum());
}

// Marks one way of choosing the width and clears the others. For preset 2 the slider, the text and
// the other presets go off; the default index of -1 matches no preset.
void ToolSelector::ShowWidthChoice(WidthType type, int presetIndex) {
  widthSliderToggle_->SetOnQuietly(type == WidthType::Slider);
  widthTextToggle_->SetOnQuietly(type == WidthType::Text);
  for (int i = 0; i < static_cast<int>(widthToggles_.size()); ++i)
    widthToggles_[i]->SetIsOnState(type == WidthType::Preset && i == presetIndex);
}

void ToolSelector::SetEnabledWidthToggle(int presetIndex) {
  ShowWidthChoice(WidthType::Preset, presetIndex);
}

void ToolSelector::OnWidthSliderValueChanged(float width) {
  toolManager_->SetCurrentToolCustomWidth(width / CONVERT_TO_MM_VALUE, WidthType::Slider);
  // Reads the slider itself and not the argument, so the slider must hold the new value by now.
  ShowSliderValue();
  ShowWidthChoice(WidthType::Slider);
}

void ToolSelector::OnSliderMinusButtonPressed() {
  // One step is one millimetre. This is not the quiet setter, as the new value has to reach the
  // tool too.
  widthSlider_->SetValue(widthSlider_->Value() - 1);
}

void ToolSelector::OnSliderPlusButtonPressed() {
  widthSlider_->SetValue(widthSlider_->Value() + 1);
}

// Switching to the slider applies the value it already shows, as if it had just been moved there.
void ToolSelector::OnSliderToggled() {
  OnWidthSliderValueChanged(widthSlider_->Value());
}

void ToolSelector::OnWidthTextValueChanged() {
  const std::optional<double> width = engine::ParseUserNumber(widthTextInput_->Text());
  // Input that is no finite number leaves the tool's width alone, but the text field is still
  // marked as the choice below. An entry of 7.5 reaches the tool as 0.0075 m.
  if (width && std::isfinite(*width))
    toolManager_->SetCurrentToolCustomWidth(static_cast<float>(*width) / CONVERT_TO_MM_VALUE, WidthType::Text);
  ShowWidthChoice(WidthType::Text);
}

// The lines -------------------------------------------------------------------------------------------

void ToolSelector::ChooseLineType(bool isOn, LineType type) {
  // A toggle that goes off is ignored, so it can't overwrite the type chosen by the one that goes
  // on, in whichever order they report.
  if (isOn) DrawMeshLineManager::Instance->SetSelectedLineType(type);
}

void ToolSelector::UpdateColorDisplay(engine::Color colour) {
  colorPickerSwatch_->SetColor(colour);
}

void ToolSelector::OnColorPickerButtonPressed() {
  // The picker starts from the colour in use, and loading it must not count as a choice.
  colorPicker_->SetColorQuietly(toolManager_->ToolColor());
  SetInterfaceState(InterfaceState::ColorPicker);
}

void ToolSelector::OnEraseAllButtonPressed() {
  // Nothing is erased here: the lines go only from the answer's callback, which may run much later
  // and so looks up the role and the line manager afresh.
  InteractionMenuLayoutManager::Instance->InteractionMenuQuestionDlg()->Show(
      "Are you sure that you want to erase all lines, also those of others? This can't be undone.",
      QuestionDialogViewModel::Buttons::YesNo, [] {
        const bool mayErase = !SessionState::Instance().IsFollower();  // the role may have gone meanwhile
        if (mayErase && DrawMeshLineManager::Instance) DrawMeshLineManager::Instance->EraseLines();
      });
}

}  // namespace brindlow
