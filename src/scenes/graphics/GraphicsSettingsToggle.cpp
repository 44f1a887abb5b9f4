/*
 * Shows an off or on option as a two-way selection and makes further controls available to match.
 * A user's press updates those controls and then raises the event; SetToggleValue updates them
 * without raising it. Their availability depends on both this control's availability and its
 * state.
 */
#include "scenes/graphics/GraphicsSettingsToggle.h"

#include "engine/data/Fields.h"

using namespace engine;

namespace brindlow {

COMPONENT(GraphicsSettingsToggle, BASE(GraphicsSettingsControl), FIELD(selectionUIController_).Required())

void GraphicsSettingsToggle::SetUI(const Definition& definition, GraphicsSettingsPresetHelper& helper) {
  GraphicsSettingsControl::SetUI(definition, helper);
  const auto& toggle = dynamic_cast<const GraphicsSettingsInterfaceControlToggle&>(definition);
  selectionUIController_->SetUI(toggle.ToggleValues);
  // Index 0 is the text for off and index 1 for on, as in ConvertBoolToInt.
  helper.AddDisplayedSettingsValues(ControlOptionType(), toggle.ToggleValues);
  selectionUIController_->OnValueChanged.Add(this, &GraphicsSettingsToggle::OnSelectionValueChanged);
  UpdateSubControls();
}

void GraphicsSettingsToggle::SetAvailability(bool isAvailable) {
  // The base call comes first because UpdateSubControls reads IsAvailable().
  GraphicsSettingsControl::SetAvailability(isAvailable);
  UpdateSubControls();
}

void GraphicsSettingsToggle::SetToggleValue(bool isOn) {
  selectionUIController_->SetValue(GraphicsSettingsPresetHelper::ConvertBoolToInt(isOn));
  ToggleButtonPressed(isOn);
}

void GraphicsSettingsToggle::ToggleButtonPressed(bool isOn) {
  toggleActive_ = isOn;
  UpdateSubControls();
}

// Only stores the control; its availability is set at the next UpdateSubControls.
void GraphicsSettingsToggle::AddSubMenuControl(GraphicsSettingsControl& control, bool requiresOn) {
  (requiresOn ? subOnMenuControls_ : subOffMenuControls_).emplace_back(&control);
}

void GraphicsSettingsToggle::OnSelectionValueChanged(int value) {
  ToggleButtonPressed(value == 1);
  OnValueChanged(ControlOptionType(), value == 1);
}

// When this control is unavailable, both lists become so. SetAvailability is virtual, so a toggle
// among them passes the change on to its own controls.
void GraphicsSettingsToggle::UpdateSubControls() {
  for (GraphicsSettingsControl* control : subOffMenuControls_)
    control->SetAvailability(IsAvailable() && !toggleActive_);
  for (GraphicsSettingsControl* control : subOnMenuControls_) control->SetAvailability(IsAvailable() && toggleActive_);
}

}  // namespace brindlow
