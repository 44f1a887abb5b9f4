/*
 * Fills in what the panel's controls have in common, from a definition, and dims or enables them.
 * SetUI settles the name first, since both the label and the tooltip show it.
 */
#include "scenes/graphics/GraphicsSettingsControl.h"

#include "engine/data/Fields.h"

using namespace engine;

namespace brindlow {

COMPONENT(GraphicsSettingsControl, FIELD(canvasGroup_).Required(), FIELD(controlNameText_).Required(),
          FIELD(tooltipHandler_).Required())

void GraphicsSettingsControl::SetUI(const Definition& definition, GraphicsSettingsPresetHelper& helper) {
  controlOptionEnum_ = definition.ControlOptionEnum;
  std::string name = definition.ControlNameOverride;
  if (name.empty())
    name = helper.OptionTypeNameFromOptionType(controlOptionEnum_);
  else
    helper.AddDisplayedSettingsOptionTypeNameOverride(controlOptionEnum_, name);
  controlNameText_->SetText(name);
  if (definition.ControlTooltip.empty())
    tooltipHandler_->DisableTooltipHandler();
  else
    tooltipHandler_->SetTooltipHandler(name, definition.ControlTooltip);
}

void GraphicsSettingsControl::SetAvailability(bool isAvailable) {
  constexpr float kUnavailableAlpha = 0.3f;
  controlAvailable_ = isAvailable;
  canvasGroup_->SetAlpha(isAvailable ? 1 : kUnavailableAlpha);
  // Dimming alone wouldn't stop input, so the group's interaction is switched along with its
  // alpha.
  canvasGroup_->SetInteractable(isAvailable);
}

}  // namespace brindlow
