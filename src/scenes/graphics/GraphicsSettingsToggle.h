#pragma once

#include "scenes/graphics/GraphicsSettingsControl.h"
#include "scenes/graphics/GraphicsSettingsSelectionUIController.h"

namespace brindlow {

// An option that is off or on, with further controls that are available in one of these states only.
class GraphicsSettingsToggle : public GraphicsSettingsControl {
  RECORD(GraphicsSettingsToggle);

 public:
  engine::Event<GraphicsOption, bool> OnValueChanged;

  Definition::Type ControlType() const override { return Definition::Type::Toggle; }
  void SetUI(const Definition& definition, GraphicsSettingsPresetHelper& helper) override;
  void SetAvailability(bool isAvailable) override;
  void SetToggleValue(bool isOn);  // raises nothing
  void ToggleButtonPressed(bool isOn);
  void AddSubMenuControl(GraphicsSettingsControl& control, bool requiresOn);

 private:
  void OnSelectionValueChanged(int value);
  void UpdateSubControls();

  engine::Ref<GraphicsSettingsSelectionUIController> selectionUIController_;
  std::vector<engine::Ref<GraphicsSettingsControl>> subOffMenuControls_, subOnMenuControls_;
  bool toggleActive_ = false;
};

}  // namespace brindlow
