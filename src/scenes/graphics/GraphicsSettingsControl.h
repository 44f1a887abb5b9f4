#pragma once

#include "engine/ui/Canvas.h"
#include "engine/ui/UiText.h"
#include "scenes/graphics/GraphicsSettingsInterface.h"
#include "scenes/graphics/GraphicsSettingsPresetHelper.h"
#include "scenes/graphics/GraphicsSettingsTooltipHandler.h"

namespace brindlow {

// The base of the graphics panel's controls: an option's name, its tooltip, and whether it can be changed now.
class GraphicsSettingsControl : public engine::Component {
  RECORD(GraphicsSettingsControl);

 public:
  using Definition = GraphicsSettingsInterfaceControl;

  virtual Definition::Type ControlType() const { return Definition::Type::Unknown; }
  virtual void SetUI(const Definition& definition, GraphicsSettingsPresetHelper& helper);  // once; of its own type
  virtual void SetAvailability(bool isAvailable);
  GraphicsOption ControlOptionType() const { return controlOptionEnum_; }
  bool IsAvailable() const { return controlAvailable_; }

 private:
  engine::Ref<engine::CanvasGroup> canvasGroup_;
  engine::Ref<engine::UiText> controlNameText_;
  engine::Ref<GraphicsSettingsTooltipHandler> tooltipHandler_;
  GraphicsOption controlOptionEnum_ = GraphicsOption::Unknown;
  bool controlAvailable_ = true;
};

}  // namespace brindlow
