#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "layoutmodel/ProductionLayoutConfiguration.h"

namespace engine {
class InputField;
class Toggle;
class UiText;
}  // namespace engine

namespace brindlow {

class CustomValueInput;
class InteractionMenuSelectable;

// Chooses the step of incremental moves: one of three presets of the current unit, a slider's value, or a typed one.
class IncrementalOptionsViewModel : public engine::Component {
  RECORD(IncrementalOptionsViewModel);

 public:
  static constexpr float MM_INCH_CONVERSION_VALUE = 25.4f;

  float IncrementValue() const;  // metres; also while the panel is closed
  void Refresh();

  // For the toggles, which also report going off. Choosing a step switches incremental moves on.
  void SetSmallValue(bool isOn) { Choose(isOn, Setting::Small); }
  void SetMediumValue(bool isOn) { Choose(isOn, Setting::Medium); }
  void SetLargeValue(bool isOn) { Choose(isOn, Setting::Large); }
  void SetCustomValue(bool isOn) { Choose(isOn, Setting::Slider); }
  void SetCustomValueText(bool isOn) { Choose(isOn, Setting::Typed); }
  void OnIncrementalMoveSliderReleased();
  void OnIncrementalCustomValueChanged(const std::string& value);  // held within the slider's range

 protected:
  void OnEnable() override;
  void OnUpdate() override;
  void OnDisable() override;

 private:
  enum class Setting { Small, Medium, Large, Slider, Typed };
  using Units = ProductionLayoutConfiguration::UnitType;

  void Choose(bool isOn, Setting setting);
  float TypedStep() const;  // in the current unit
  float WithinRange(float step) const;

  engine::Ref<engine::UiText> smallLabel_, mediumLabel_, largeLabel_, customValueLabel_;
  engine::Ref<engine::Toggle> customToggle_, customTextToggle_;
  engine::Ref<CustomValueInput> incrementalMoveSlider_;
  engine::Ref<engine::InputField> customInputField_;
  engine::Ref<InteractionMenuSelectable> incrementalToggle_;  // that opens this panel

  Setting incrementSetting_ = Setting::Medium;
  float incrementMoveTextFieldValue_ = 50;    // in previousUnits_
  Units previousUnits_ = Units::Millimeters;  // that the panel shows
};

}  // namespace brindlow
