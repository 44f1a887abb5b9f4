#pragma once

#include <memory>
#include <string>
#include <vector>

#include "scenes/graphics/GraphicsSettingsPreset.h"

namespace brindlow {

enum class GraphicsSettingsInterfaceControlTypeEnum { Unknown, Toggle, Slider, Selection };

// The definition of one control of the graphics panel.
struct GraphicsSettingsInterfaceControl {
  RECORD(GraphicsSettingsInterfaceControl);
  using Type = GraphicsSettingsInterfaceControlTypeEnum;
  using List = std::vector<std::unique_ptr<GraphicsSettingsInterfaceControl>>;
  virtual ~GraphicsSettingsInterfaceControl() = default;
  virtual Type ControlType() const { return Type::Unknown; }

  GraphicsOption ControlOptionEnum = GraphicsOption::Unknown;
  std::string ControlNameOverride;  // empty: the option's own name
  std::string ControlTooltip;       // empty: none
};

struct GraphicsSettingsInterfaceControlSelection : GraphicsSettingsInterfaceControl {
  RECORD(GraphicsSettingsInterfaceControlSelection);
  Type ControlType() const override { return Type::Selection; }
  std::vector<std::string> SelectionValues;  // a text for each value from 0
};

struct GraphicsSettingsInterfaceControlSlider : GraphicsSettingsInterfaceControl {
  RECORD(GraphicsSettingsInterfaceControlSlider);
  Type ControlType() const override { return Type::Slider; }
  float MinValue = 0;
  float IncrementSize = 1;
  int NumberOfIncrements = 1;
};

struct GraphicsSettingsInterfaceControlToggle : GraphicsSettingsInterfaceControl {
  RECORD(GraphicsSettingsInterfaceControlToggle);
  Type ControlType() const override { return Type::Toggle; }
  std::vector<std::string> ToggleValues;  // off, on
  List OffSubOptions, OnSubOptions;       // available only while the toggle is off, or on
};

// The controls that the graphics panel offers, from the top down. Each option occurs once at most.
struct GraphicsSettingsInterface {
  RECORD(GraphicsSettingsInterface);
  GraphicsSettingsInterfaceControl::List GraphicsSettingsOptions;
};

}  // namespace brindlow
