/*
 * Joins an option to a widget that steps through texts. A press travels from the widget's event to
 * this control's own event, which adds the option, while values set from code go straight to the
 * widget.
 */
#pragma once

#include "scenes/graphics/GraphicsSettingsControl.h"
#include "scenes/graphics/GraphicsSettingsSelectionUIController.h"

namespace brindlow {

// An option with several named values.
class GraphicsSettingsSelection : public GraphicsSettingsControl {
  RECORD(GraphicsSettingsSelection);

 public:
  // Carries the option with the index, so one handler can serve several controls.
  engine::Event<GraphicsOption, int> OnValueChanged;

  Definition::Type ControlType() const override { return Definition::Type::Selection; }
  void SetUI(const Definition& definition, GraphicsSettingsPresetHelper& helper) override;
  void SetSelectionValue(int value) { selectionUIController_->SetValue(value); }  // raises nothing

 private:
  void OnSelectionValueChanged(int value) { OnValueChanged(ControlOptionType(), value); }

  // SetUI subscribes to its event, so presses are passed on only after that call.
  engine::Ref<GraphicsSettingsSelectionUIController> selectionUIController_;
};

}  // namespace brindlow
