/*
 * Turns pointer entry and exit into tooltip requests, and switches the marker together with the
 * behaviour itself.
 */
#include "scenes/graphics/GraphicsSettingsTooltipBehaviour.h"

#include "engine/data/Fields.h"

using namespace engine;

namespace brindlow {

COMPONENT(GraphicsSettingsTooltipBehaviour, FIELD(marker_).Required())

void GraphicsSettingsTooltipBehaviour::SetEnabledState(bool isEnabled) {
  marker_->SetActive(isEnabled);
  SetEnabled(isEnabled);
}

// Entry and exit both send the owner's rectangle, so a listener can tell which area a request
// concerns.
void GraphicsSettingsTooltipBehaviour::OnPointerEnter(const PointerEvent&) {
  OnTooltipRequestStateChanged(true, &RectOf(Owner()));
}

void GraphicsSettingsTooltipBehaviour::OnPointerExit(const PointerEvent&) {
  OnTooltipRequestStateChanged(false, &RectOf(Owner()));
}

}  // namespace brindlow
