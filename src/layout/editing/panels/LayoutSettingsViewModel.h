#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace engine {
class Toggle;
}

namespace brindlow {

// Chooses the unit in which a layout's dimensions are shown.
class LayoutSettingsViewModel : public engine::Component {
  RECORD(LayoutSettingsViewModel);

 public:
  void Inches(bool isOn);  // switching off does nothing
  void Millimeters(bool isOn);
  void Close();

 protected:
  void OnEnable() override;

 private:
  engine::Ref<engine::Toggle> inchesToggle_, millimeterToggle_;
};

}  // namespace brindlow
