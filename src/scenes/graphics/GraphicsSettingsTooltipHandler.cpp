/*
 * Gives one name and description to a control's hover areas and turns their enter and exit
 * requests into calls on the shared tooltip manager. showingTooltip_ remembers whether this
 * control's tooltip is up, so only changes of state reach the manager.
 */
#include "scenes/graphics/GraphicsSettingsTooltipHandler.h"

#include "engine/data/Fields.h"

using namespace engine;

namespace brindlow {

COMPONENT(GraphicsSettingsTooltipHandler, FIELD(tooltipBehaviours_))

void GraphicsSettingsTooltipHandler::SetTooltipHandler(std::string name, std::string description) {
  tooltip_ = {std::move(name), std::move(description), nullptr};
  for (GraphicsSettingsTooltipBehaviour* area : tooltipBehaviours_) {
    area->OnTooltipRequestStateChanged.Add(this, &GraphicsSettingsTooltipHandler::OnTooltipRequestStateChanged);
    area->SetEnabledState(true);
  }
}

void GraphicsSettingsTooltipHandler::DisableTooltipHandler() {
  for (GraphicsSettingsTooltipBehaviour* area : tooltipBehaviours_) area->SetEnabledState(false);
}

void GraphicsSettingsTooltipHandler::OnTooltipRequestStateChanged(bool show, RectTransform* area) {
  CurvedCanvasTooltipManager* manager = CurvedCanvasTooltipManager::Instance;
  // Disabling a control whose tooltip isn't up ends here, so it can't hide one that another
  // control is showing.
  if (show == showingTooltip_ || !manager) return;
  showingTooltip_ = show;
  tooltip_.TooltipRectTransform = area;
  if (show)
    manager->ShowTooltipTooltip(tooltip_);
  else
    manager->HideTooltip();
}

}  // namespace brindlow
