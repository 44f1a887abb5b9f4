/*
 * Holds the chosen step and converts it to metres on demand. The toggles' handlers record which
 * source counts, a preset, the slider or the typed number, and IncrementValue reads that source in
 * the current unit. The typed number is stored together with the unit it was entered in, so it
 * stays correct when the unit changes while the panel is closed; Refresh later converts it for
 * good and redraws the labels.
 */
#include "layout/editing/panels/IncrementalOptionsViewModel.h"

#include "engine/data/Fields.h"
#include "engine/data/Text.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiText.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layout/editing/panels/CustomValueInput.h"
#include "ui/menu/InteractionMenuSelectable.h"
#include "ui/tooltips/TooltipManager.h"

namespace brindlow {

COMPONENT(IncrementalOptionsViewModel, FIELD(smallLabel_).Required(), FIELD(mediumLabel_).Required(),
          FIELD(largeLabel_).Required(), FIELD(customValueLabel_).Required(), FIELD(customToggle_).Required(),
          FIELD(customTextToggle_).Required(), FIELD(incrementalMoveSlider_).Required(),
          FIELD(customInputField_).Required(), FIELD(incrementalToggle_), METHOD(SetSmallValue), METHOD(SetMediumValue),
          METHOD(SetLargeValue), METHOD(SetCustomValue), METHOD(SetCustomValueText),
          METHOD(OnIncrementalMoveSliderReleased), METHOD(OnIncrementalCustomValueChanged))

namespace {

// The index is a Setting from Small to Large, so the order of that enum must match these arrays.
int Preset(int index) {
  constexpr int kMillimetres[] = {20, 100, 500}, kInches[] = {1, 6, 12};
  return (ProductionLayoutConfiguration::IsInches() ? kInches : kMillimetres)[index];
}

}  // namespace

float IncrementalOptionsViewModel::IncrementValue() const {
  // Metres per current unit: 0.0254 for inches, 0.001 for millimetres. A slider at 5 thus gives 5
  // inches, 0.127 m, or 50 mm, 0.05 m.
  const float metres = ProductionLayoutConfiguration::IsInches() ? MM_INCH_CONVERSION_VALUE / 1000 : 0.001f;
  switch (incrementSetting_) {
    case Setting::Slider:
      return metres * static_cast<float>(CustomValueInput::LengthAt(incrementalMoveSlider_->Slider().Value()));
    case Setting::Typed:
      return metres * TypedStep();
    default:
      return metres * static_cast<float>(Preset(static_cast<int>(incrementSetting_)));
  }
}

float IncrementalOptionsViewModel::TypedStep() const {
  // A differing unit means Refresh has not run since the change, so the number is converted here:
  // 50 mm reads as about 1.97 inches.
  if (previousUnits_ == ProductionLayoutConfiguration::DimensionUnits) return incrementMoveTextFieldValue_;
  const float factor =
      ProductionLayoutConfiguration::IsInches() ? 1 / MM_INCH_CONVERSION_VALUE : MM_INCH_CONVERSION_VALUE;
  return WithinRange(incrementMoveTextFieldValue_ * factor);
}

float IncrementalOptionsViewModel::WithinRange(float step) const {
  const engine::Slider& slider = incrementalMoveSlider_->Slider();
  // The upper end is a length, not a slider position: a maximum of 100 allows 1000 mm or 100
  // inches.
  return std::clamp(step, slider.Minimum(), static_cast<float>(CustomValueInput::LengthAt(slider.Maximum())));
}

void IncrementalOptionsViewModel::Choose(bool isOn, Setting setting) {
  // A toggle going off is ignored, as the one going on makes the choice.
  if (!isOn) return;
  incrementSetting_ = setting;
  LayoutBehaviour::Instance->SetIncrementModeOn();
}

void IncrementalOptionsViewModel::OnIncrementalMoveSliderReleased() {
  customToggle_->SetOn(true);
}

void IncrementalOptionsViewModel::OnIncrementalCustomValueChanged(const std::string& value) {
  // Text that is no number, and infinity or NaN, leaves the stored step and the choice as they
  // were.
  if (const std::optional<double> number = engine::ParseUserNumber(value); number && std::isfinite(*number)) {
    incrementMoveTextFieldValue_ = WithinRange(static_cast<float>(*number));
    customTextToggle_->SetOn(true);
  }
  // Runs in either case, so the field shows the clamped number, or the last good one in place of
  // rejected text.
  Refresh();
}

void IncrementalOptionsViewModel::Refresh() {
  // Must precede the next line: TypedStep compares previousUnits_ with the current unit, and would
  // skip the conversion if they already matched.
  incrementMoveTextFieldValue_ = TypedStep();
  previousUnits_ = ProductionLayoutConfiguration::DimensionUnits;
  const char* suffix = CustomValueInput::UnitSuffix();
  int index = 0;
  for (engine::UiText* label : {smallLabel_, mediumLabel_, largeLabel_})
    label->SetText(fmt::format("{}{}", Preset(index++), suffix));
  customValueLabel_->SetText(suffix);
  // Set quietly, so that rewriting the text is not taken for new input. Five significant digits
  // are shown, such as 1.9685, but the stored value is not rounded to them.
  customInputField_->SetTextQuietly(fmt::format("{:.5g}", incrementMoveTextFieldValue_));
  incrementalMoveSlider_->Refresh();
}

void IncrementalOptionsViewModel::OnEnable() {
  Refresh();
  if (incrementalToggle_) incrementalToggle_->SetHasTooltip(false);
  if (TooltipManager::Instance) TooltipManager::Instance->HideTooltip();
}

// The unit is chosen on a panel that may be open beside this one.
void IncrementalOptionsViewModel::OnUpdate() {
  if (previousUnits_ != ProductionLayoutConfiguration::DimensionUnits) Refresh();
}

void IncrementalOptionsViewModel::OnDisable() {
  if (incrementalToggle_) incrementalToggle_->SetHasTooltip(true);
}

}  // namespace brindlow
